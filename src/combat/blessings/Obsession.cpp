#include "characters/Player.h"
#include "combat/Blessing.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "enemies/Enemy.h"
#include "engine/Clock.h"
#include "engine/Random.h"
#include "engine/draw/Material.h"
#include "world/Rented.h"

// One monster of each room is marked for a while. What its death brings, the rules of a kill tell. The blessing becomes two
// synergies one after the other; only one of the three marks.
class MarkingBlessing : public Blessing {
protected:
    virtual bool IsInCharge() const { return true; }
    void EnteredFloor() override {
        if (!IsInCharge()) return;
        mark.Stop();
        services.Buffs->ObsessionTarget = nullptr;
        if (held->OnceHere(&RoomMemory::hasObsessed)) mark = Start(Mark());
    }
    void OnDisabled() override {
        if (!held->Has(SynergyType::RevengeIncarnation)) services.Buffs->ObsessionTarget = nullptr;
    }
    RoutineHandle mark;

    static Ref<Object> Sign(Enemy& target) {  // over its head, as a hunter's: some are tall
        const Vec2 place = target.hunterMark ? target.hunterMark->LocalPosition() : Vec2{};
        return services.ObjectPools->CreateAttachEffect(PlayerAttachEffect::Obsession, &target.ThisObject(), place);
    }
    Routine Mark() {
        constexpr float pause = 0.5f;  // s
        co_await inFight;
        co_await Seconds(pause);
        const Ref<Map> room = services.Grid->curMap;
        co_await Until([room] { return services.Grid->curMap != room || !room->enemyList.empty() || !room->ghostList.empty(); });
        if (services.Grid->curMap != room || room->enemyList.empty()) co_return;
        const Ref<Enemy> target = services.Buffs->ObsessionTarget = Random::Of(room->enemyList);
        if (!target || !target->ExistHP()) co_return;
        const Rented sign(Sign(*target));
        for (float left = Data().obsessionTime; left > 0 && services.Buffs->ObsessionTarget == target; left -= Clock::delta) co_await NextFrame;
        services.Buffs->ObsessionTarget = nullptr;
    }
};

class Blessing_Obsession : public MarkingBlessing {};
COMPONENT(Blessing_Obsession);

class Synergy_Revenge : public MarkingBlessing {
    bool IsInCharge() const override { return !held->Has(AlterType::Obsession); }
    void Gained() override { mark = Start(Mark()); }
};
COMPONENT(Synergy_Revenge);

// He burns, from his revival until he has taken revenge: on his killer, or in the next room on another one.
class Synergy_RevengeIncarnation : public MarkingBlessing {
    bool burns = false;
    bool IsInCharge() const override { return !held->Has(AlterType::Obsession) && !held->Has(SynergyType::Revenge); }
    void OnEnabled() override { mark = Start(Hunt()); }
    void HealthChanged() override {
        if (std::exchange(burns, Hero().ExistHP()) || !burns) return;
        if (auto& fire = Hero().revengeFire) fire->SetActive(true);
        Hero().WearMaterial(Material::Named("Revenge"));
        Burst(Particles::AttackDefenceUp);
    }
    void OnDisabled() override {
        services.Buffs->ObsessionTarget = nullptr;
        if (auto& fire = Hero().revengeFire) fire->SetActive(false);
        Hero().WearMaterial(Material::Named("Default"));
    }
    Routine Hunt() {
        const Ref<Enemy> target = services.Buffs->ObsessionTarget;
        if (!target) co_return;
        const Rented sign(Sign(*target));
        co_await While([target] { return services.Buffs->ObsessionTarget == target; });
    }
};
COMPONENT(Synergy_RevengeIncarnation);
