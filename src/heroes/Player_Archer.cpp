#include "heroes/Player_Archer.h"

#include "characters/Projectile.h"
#include "combat/BuffDebuffManager.h"
#include "data/BuffData.h"
#include "data/Infomation.h"
#include "engine/Random.h"
#include "framework/MyMath.h"

COMPONENT(Player_Archer);
COMPONENT(Player_Archer_Attack);

void Player_Archer_Attack::ShotMeets(Projectile& shot, Enemy&, const NodeRef& place) {
    if (hero->Level() < 5 || shot.projectilesType != hero->OfSkin(hero->SkillProjectilesType)) return;
    services.Buffs->Nova(place, MyMath::CeilToInt(services.Buffs->Data().novaDamageRate * static_cast<float>(shot.damage)));
}

bool Player_Archer_Attack::ShotPierces(const Projectile&) const {
    return services.Progression->SelectedUltimateSkillB(hero->playerType) && Random::Range(0, 2) == 0;
}

bool Player_Archer_Attack::IsPlainShot(const Projectile& shot) const { return shot.projectilesType == hero->OfSkin(hero->AttackProjectilesType); }
