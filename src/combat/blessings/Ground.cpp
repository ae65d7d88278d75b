#include <list>

#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/Blessing.h"
#include "combat/BuffDebuffManager.h"
#include "combat/Effects.h"
#include "data/BuffData.h"
#include "data/MonsterTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "engine/Animator.h"
#include "engine/draw/Particles.h"
#include "flow/GameManager.h"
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

// Vines that hurt, one on each cell.
class VineBlessing : public CoveringBlessing {
protected:
    void Plant(const NodeRef& cell) {
        if (cell && !IsCovered(cell)) covers.push_back({cell->index, Start(Grow(cell))});
    }

private:
    Routine Grow(NodeRef cell) {
        const Rented vine(services.ObjectPools->PopFromPool(Particles::Vine, cell->position));
        if (!vine) co_return;
        const Ref<Animator> animator = vine->FindBelow<Animator>();
        animator->Play("Growing");
        co_await PlayedAnimation(animator, "Growing");
        co_await Strike(cell, Data().holySeedTimer, Data().holySeedLoopTime, Data().holySeedDamageRate);
        if (!vine) co_return;
        animator->SetBool("Remove", true);
        co_await PlayedAnimation(animator, "Remove");
    }
};

class Blessing_HolySeed : public VineBlessing {
    void Stepped() override { Plant(Hero().PrevNode); }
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
        const Rented dust(services.ObjectPools->PopFromPool(Particles::Stardust, cell->position));
        co_await Strike(cell, Data().stardustCloakTimer, Data().stardustCloakLoopTime, Data().stardustCloakDamageRate);
    }
};
COMPONENT(Blessing_StardustCloak);

// ---- Mushrooms: sometimes he plants one. It bursts, whether he still has the blessing or not. ----

static Routine Ripen(Particles kind, NodeRef cell, float seconds, void (*burst)(const NodeRef& cell)) {
    constexpr float sporesLast = 0.6f;  // s
    const Rented mushroom(services.ObjectPools->PopFromPool(kind, cell->position));
    if (mushroom) mushroom->Find<Animator>()->Play("Growing");
    co_await Seconds(seconds);
    if (!mushroom) co_return;
    mushroom->Find<Animator>()->SetBool("Remove", true);
    for (auto& spores : mushroom->AllBelow<ParticleSystem>()) spores->Play();
    if (services.Game->FloorStart()) services.Sound->PlayOneShotSFX(services.Sound->novaSFX);  // else it lies under the paper of his run
    burst(cell);
    co_await Seconds(sporesLast);
}

class Blessing_Mushroom : public Blessing {
    void Stepped() override {
        if (const NodeRef cell = Hero().PrevNode; cell && held->Lucky(Data().mushroomRate))
            services.Grid->curMap->Start(Ripen(Particles::Mushroom, cell, Data().mushroomTime, &Burst));
    }
    static void Burst(const NodeRef& cell) {
        ForEachFoe(Around(cell, 1), [](Enemy& foe, const NodeRef&) { HurtByEffect(foe, services.Buffs->Share(Data().mushroomDamageRate)); }, Monsters);
    }
};
COMPONENT(Blessing_Mushroom);

// From the abyss. It may also do them good.
class Blessing_AbyssMushroom : public Blessing {
    void Stepped() override {
        if (const NodeRef cell = Hero().PrevNode; cell && held->Lucky(Data().abyssMushroomRate))
            services.Grid->curMap->Start(Ripen(Particles::AbyssMushroom, cell, Data().abyssMushroomTime, &Burst));
    }
    static void Burst(const NodeRef& cell) {
        ForEachFoe(Around(cell, 1), [](Enemy& foe, const NodeRef& place) {
            if (Chance(Data().abyssMushroomAttackRate)) return HurtByEffect(foe, services.Buffs->Share(Data().abyssMushroomDamageRate));
            const int gift = foe.isBoss ? services.Buffs->Share(Data().abyssMushroomBossHealingRate) : foe.MaxHP;
            foe.HP(std::min(foe.HP() + gift, foe.MaxHP));
            Show(Particles::Heal, place);
        });
    }
};
COMPONENT(Blessing_AbyssMushroom);

// ---- A plant from the abyss strikes for him, from below ----

static Foe PlantsPrey() {
    Foe prey;
    ForEachFoe([](const Node&) { return true; }, [&](Enemy& foe, const NodeRef& place) {
        const bool isOutOfReach = foe.enemyType == MonsterType::AbyssEye || foe.enemyType == MonsterType::Arc;
        if (foe.ExistHP() && !isOutOfReach) prey = {&foe, place};  // the last one asked is the first of the list, or the ghost king
    }, Monsters | GhostKing | AskNobody | Flashing | Immortal);
    return prey;
}

// Marks the first monster's cell, and strikes who still stands there. `grown` hears of the cell just before.
static Routine StrikeFromBelow(std::function<void(const NodeRef&)> grown) {
    const Foe prey = PlantsPrey();
    if (!prey) co_return;
    {
        const Rented mark(services.ObjectPools->PopFromPool(Particles::AllyAlert, prey.cell->position));
        co_await Seconds(HeldBlessings::Data().PetAbyssPlantAlertTime);
    }
    if (grown) grown(prey.cell);
    Show(Particles::AbyssPlantVine, prey.cell, services.Sound->enemyAbyssPlantAttackSFX);
    ForEachFoe([cell = prey.cell](const Node& other) { return other.index == cell->index; }, [](Enemy& foe, const NodeRef& place) {
        Hurt(foe, services.Buffs->Share(1));
        foe.BlinkTrap(0);
        Show(Particles::Slash_04, place);
    }, Monsters | GhostKing);
}

class Blessing_PetAbyssPlant : public RoomBlessing {
    void OnEnabled() override { Start(Hunt()); }
    Routine Hunt() {
        for (;;) {
            co_await inFight;
            co_await InPlayAfter(Data().PetAbyssPlantTime);
            co_await Start(StrikeFromBelow(nullptr));
        }
    }
};
COMPONENT(Blessing_PetAbyssPlant);

// The plant sows while it strikes.
class Synergy_GrowthPromotion : public VineBlessing {
    void OnEnabled() override { Start(Hunt()); }
    Routine Hunt() {
        for (;;) {
            co_await inFight;
            co_await InPlayAfter(Data().PetAbyssPlantTime);
            co_await Start(StrikeFromBelow([this](const NodeRef& cell) {
                for (const NodeRef& other : CellsIn(Around(cell, 1)))
                    if (other != cell && other->tile->IsItemDropTile()) Plant(other);
            }));
        }
    }
};
COMPONENT(Synergy_GrowthPromotion);
