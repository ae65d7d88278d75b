#include "characters/PlayerAttack.h"

#include "characters/Character.h"

COMPONENT(PlayerAttackHit);
COMPONENT(PlayerAttackFire);

PlayerAttack::PlayerAttack() = default;
PlayerCombatRuntimeBehaviour::PlayerCombatRuntimeBehaviour() = default;

void PlayerAttackHit::OnCreated() { attack = ThisObject().FindAbove<PlayerAttack>(); }
void PlayerAttackHit::Hit() { if (attack->Target) HitEvent(attack->Target); }
void PlayerAttackHit::SkillHit() {
    attack->SkillLands();
    if (attack->Target) SkillHitEvent(attack->Target);
}

void PlayerAttackFire::OnCreated() { attack = ThisObject().FindAbove<PlayerAttack>(); }
void PlayerAttackFire::Fire() { FireEvent(attack->Target); }
void PlayerAttackFire::SkillFire() {
    attack->SkillLands();
    SkillFireEvent(attack->Target);
}
