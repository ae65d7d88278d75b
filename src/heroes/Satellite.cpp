#include "heroes/Satellite.h"

#include "bosses/Boss_Ghost.h"
#include "characters/HeroAttack.h"
#include "combat/BuffDebuffManager.h"
#include "combat/Effects.h"
#include "data/BuffData.h"
#include "data/MonsterTypes.h"
#include "flow/GameManager.h"

COMPONENT(Satellite);

void Satellite::OnCreated() { hero = ThisObject().FindAbove<Player>(); }

bool Satellite::IsFoe(const Collider& other) const { return hero->thisPlayerAttack->attackCheckLayer.Has(other.ThisObject().layer); }

// Each one that it meets quickens it, and they all end with the first that it leaves.
void Satellite::OnTriggerEnter(Collider& other) {
    if (!IsFoe(other)) return;
    touched = other.ThisObject().Find<Enemy>();
    const auto core = other.ThisObject().Find<Boss_Ghost_Core>();
    if ((isCore = bool(core))) touched = core->Ghost;
    if (touched) Start(Strike());
}

void Satellite::OnTriggerExit(Collider& other) {
    if (!IsFoe(other)) return;
    touched = nullptr;
    StopRoutines();
}

Routine Satellite::Strike() {
    co_await Until([] { return services.Game->FloorStart(); });
    while (touched) {
        const BuffDebuffManager& buffs = *services.Buffs;
        if (IsOpenAt(*touched, isCore ? FoeOf(*touched).cell : touched->ThisNode)) HurtByEffect(*touched, buffs.Share(buffs.Data().satelliteAttackDamageRate));
        co_await Seconds(buffs.Data().satelliteAttackDelay);
    }
}
