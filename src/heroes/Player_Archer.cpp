#include "heroes/Player_Archer.h"

#include "characters/Projectile.h"
#include "combat/BuffDebuffManager.h"
#include "data/BuffData.h"
#include "data/Infomation.h"
#include "engine/Random.h"
#include "framework/MyMath.h"

COMPONENT(Player_Archer);

void Player_Archer::ShotMeets(Projectile& shot, Enemy&, const NodeRef& place) {
    if (Level() < 5 || shot.projectilesType != OfSkin(SkillProjectilesType)) return;
    services.Buffs->Nova(place, MyMath::CeilToInt(services.Buffs->Data().novaDamageRate * static_cast<float>(shot.damage)));
}

bool Player_Archer::ShotPierces(const Projectile&) const {
    return services.Progression->SelectedUltimateSkillB(playerType) && Random::Range(0, 2) == 0;
}

bool Player_Archer::IsPlainShot(const Projectile& shot) const { return shot.projectilesType == OfSkin(AttackProjectilesType); }
