#include "combat/Blessing.h"
#include "data/BuffData.h"
#include "dungeon/GridManager.h"
#include "enemies/Enemy.h"
#include "engine/Random.h"
#include "framework/MyMath.h"

// In each room one monster grows stronger, and two grow weaker.
class Blessing_InclinedScale : public Blessing {
    static constexpr std::size_t most = 3;

    void EnteredFloor() override {
        if (!services.Grid->isBossMap && held->OnceHere(&RoomMemory::hasWeighed)) Start(WeighAll());
    }
    static Routine WeighAll() {
        co_await NextFrame;  // some are chosen only then
        const Map& room = *services.Grid->curMap;
        std::vector<Ref<Enemy>> foes;
        for (auto& foe : room.enemyList)
            if (foe && !foe->IsNest()) foes.push_back(foe);
        for (auto& ghost : room.ghostList)
            if (ghost) foes.push_back(ghost);
        if (foes.size() > most) {
            Random::Shuffle(foes);
            foes.resize(most);
        }
        for (std::size_t i = 0; i < foes.size(); ++i) Weigh(*foes[i], i == 1);
    }
    static void Weigh(Enemy& foe, bool isStronger) {
        const float rate = isStronger ? Data().inclinedScaleHPBuffRate : Data().inclinedScaleHPDebuffRate;
        foe.MaxHP = MyMath::CeilToInt(rate * static_cast<float>(foe.MaxHP));
        foe.SetHP(foe.MaxHP);
        if (isStronger) foe.AttackDamage += Data().inclinedScaleDamagePlus;
        else foe.MoveDebuff = true;
        if (auto& mark = isStronger ? foe.enemyBuff : foe.enemyDebuff) mark->SetActive(true);
    }
};
COMPONENT(Blessing_InclinedScale);
