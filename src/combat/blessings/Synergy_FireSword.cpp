#include "characters/Player.h"
#include "combat/Blessing.h"
#include "combat/BuffDebuffManager.h"
#include "data/BuffData.h"
#include "dungeon/Tile.h"

// A sweep of fire with some blows: it sets on fire whom he strikes, and who stands beside the two.
class Synergy_FireSword : public Blessing {
    void Struck(LandedBlow& blow) override {
        if (!std::exchange(services.Buffs->IsFireSwordOn, false)) return;
        blow.isBurnt = true;
        const bool isUpright = blow.way == Direction::Up || blow.way == Direction::Down;
        if (!isUpright && blow.way != Direction::Left && blow.way != Direction::Right) return;
        SetOnFire(blow.foe);
        const NodeRef here = Hero().ThisNode;
        for (const NodeRef& row : {here, here->GetNode(blow.way)})
            for (Direction side : {isUpright ? Direction::Left : Direction::Down, isUpright ? Direction::Right : Direction::Up})
                if (const NodeRef cell = row ? row->GetNode(side) : nullptr; cell && cell->tile->IsCharacter()) SetOnFire(*cell->tile->ActiveCharacter());
    }
    void SetOnFire(Character& foe) { foe.Burn(held->Share(Data().fireSwordDamageRate), Data().fireTickCount); }
};
COMPONENT(Synergy_FireSword);
