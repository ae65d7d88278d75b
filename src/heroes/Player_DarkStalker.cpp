#include "heroes/Player_DarkStalker.h"

#include "characters/Projectile.h"
#include "characters/SkillCharge.h"

COMPONENT(Player_DarkStalker);
COMPONENT(Player_DarkStalker_Attack);

// The grade of a charged shot, from 0; -1 for others.
static int GradeOf(const Projectile& shot, const std::vector<Projectiles>& grades) {
    const auto found = std::ranges::find(grades, shot.projectilesType);
    return found == grades.end() ? -1 : static_cast<int>(found - grades.begin());
}

void Player_DarkStalker_Attack::ShotMeets(Projectile& shot, Enemy& enemy, const NodeRef&) {
    if (hero->Level() >= 5 && GradeOf(shot, hero->OfSkin(hero->ChargeProjectilesType).ProjectileTypes) >= 1) hero->StaticAttack(enemy);
}

bool Player_DarkStalker_Attack::IsPlainShot(const Projectile& shot) const {
    return shot.projectilesType == hero->OfSkin(hero->AttackProjectilesType) || GradeOf(shot, hero->OfSkin(hero->ChargeProjectilesType).ProjectileTypes) >= 0;
}

void Player_DarkStalker_Attack::SkillChargeStart(Direction way) {
    hero->ChargeBuffCheck();
    HeroAttack::SkillChargeStart(way);
}

ChargeSign Player_DarkStalker_Attack::ChargeGrows(float pressed, int& step, float& fill) {
    constexpr float steps[] = {1, 5};
    fill = ChargeFill(pressed, hero->chargeDamageRateMax / hero->chargeDamageRateUnit);
    if (step > 1 || hero->chargeDamageRate < steps[step]) return ChargeSign::None;
    return ++step > 1 ? ChargeSign::Full : ChargeSign::Step;
}
