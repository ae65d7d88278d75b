#include <list>

#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/Blessing.h"
#include "combat/BuffDebuffManager.h"
#include "combat/Effects.h"
#include "data/BuffData.h"
#include "dungeon/GridManager.h"
#include "enemies/Enemy.h"
#include "engine/Animator.h"
#include "world/Rented.h"
#include "world/SoundManager.h"

// What his steps leave behind, on the cell that he has come from. It stays in its room.

// Covers cells for a while, and strikes whoever stands there.
class CoveringBlessing : public RoomBlessing {
protected:
    struct Cover {
        int cell;
        RoutineHandle routine;
    };
    std::list<Cover> covers;  // the oldest first

    bool IsCovered(const NodeRef& cell) {
        std::erase_if(covers, [](const Cover& cover) { return !cover.routine.IsRunning(); });
        return std::ranges::find(covers, cell->index, &Cover::cell) != covers.end();
    }
    static Routine Strike(NodeRef cell, float seconds, float pause, float rate) {
        for (float left = seconds; left > 0; left -= pause) {
            StrikeCell(cell, rate);
            co_await Seconds(std::min(pause, left));
            if (pause <= 0) co_return;
        }
    }
};

class Blessing_HolySeed : public CoveringBlessing {
    void Stepped() override {
        const NodeRef cell = Hero().PrevNode;
        if (cell && !IsCovered(cell)) covers.push_back({cell->index, Start(Grow(cell))});
    }
    Routine Grow(NodeRef cell) {
        const Rented vine(services.ObjectPools->PopFromPool(Particles::Vine, cell->position));
        if (!vine) co_return;
        const Ref<Animator> animator = vine->FindBelow<Animator>();
        animator->Play("Growing");
        co_await PlayedAnimation(animator, "Growing");
        co_await Start(Strike(cell, Data().holySeedTimer, Data().holySeedLoopTime, Data().holySeedDamageRate));
        if (!vine) co_return;
        animator->SetBool("Remove", true);
        co_await PlayedAnimation(animator, "Remove");
    }
};
COMPONENT(Blessing_HolySeed);

class Blessing_StardustCloak : public CoveringBlessing {
    static constexpr std::size_t most = 5;  // cells at once
    void Stepped() override {
        const NodeRef cell = Hero().PrevNode;
        if (!cell || IsCovered(cell)) return;
        if (covers.size() >= most) covers.front().routine.Stop(), covers.pop_front();
        covers.push_back({cell->index, Start(Glitter(cell))});
    }
    Routine Glitter(NodeRef cell) {
        const Rented dust(services.ObjectPools->CreateAttachEffect(PlayerAttachEffect::StardustCloud, &services.Grid->curMap->RuntimeObjectRoot(), cell->position));
        co_await Start(Strike(cell, Data().stardustCloakTimer, Data().stardustCloakLoopTime, Data().stardustCloakDamageRate));
    }
};
COMPONENT(Blessing_StardustCloak);

// Sometimes he plants a mushroom. It bursts, whether he still has the blessing or not.
class Blessing_Mushroom : public Blessing {
    void Stepped() override {
        if (const NodeRef cell = Hero().PrevNode; cell && held->Lucky(Data().mushroomRate)) services.Grid->curMap->Start(Ripen(cell));
    }
    static Routine Ripen(NodeRef cell) {
        {
            const Rented mushroom(services.ObjectPools->PopFromPool(Particles::Mushroom, cell->position));
            co_await Seconds(Data().mushroomTime);
            if (!mushroom) co_return;
        }
        Show(Particles::Nova, cell, services.Sound->novaSFX);
        ForEachFoe(Around(cell, 1), [](Enemy& foe, const NodeRef&) {
            Hurt(foe, services.Buffs->Share(Data().mushroomDamageRate));
            foe.BlinkTrap(0);
        }, Monsters);
    }
};
COMPONENT(Blessing_Mushroom);
