#include "heroes/Player_DarkStalker.h"

#include "characters/Projectile.h"
#include "characters/SkillCharge.h"

COMPONENT(Player_DarkStalker);

// The grade of a charged shot, from 0; -1 for others.
static int GradeOf(const Projectile& shot, const std::vector<Projectiles>& grades) {
    const auto found = std::ranges::find(grades, shot.projectilesType);
    return found == grades.end() ? -1 : static_cast<int>(found - grades.begin());
}

void Player_DarkStalker::ShotMeets(Projectile& shot, Enemy& enemy, const NodeRef&) {
    if (Level() >= 5 && GradeOf(shot, OfSkin(ChargeProjectilesType).ProjectileTypes) >= 1) StaticAttack(enemy);
}

bool Player_DarkStalker::IsPlainShot(const Projectile& shot) const {
    return shot.projectilesType == OfSkin(AttackProjectilesType) || GradeOf(shot, OfSkin(ChargeProjectilesType).ProjectileTypes) >= 0;
}

ChargeSign Player_DarkStalker::ChargeGrows(float pressed, int& step, float& fill) {
    constexpr float steps[] = {1, 5};
    fill = ChargeFill(pressed, chargeDamageRateMax / chargeDamageRateUnit);
    if (step > 1 || chargeDamageRate < steps[step]) return ChargeSign::None;
    return ++step > 1 ? ChargeSign::Full : ChargeSign::Step;
}
