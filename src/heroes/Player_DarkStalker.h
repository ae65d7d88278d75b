#pragma once

#include "characters/HeroAttack.h"

struct ChargeProjectiles {
    FIELD(std::vector<Projectiles>, ProjectileTypes,
          {Projectiles::Projectile_DarkbulletLv1, Projectiles::Projectile_DarkbulletLv2, Projectiles::Projectile_DarkbulletLv3});
};

// STAND-IN: has only what the rules of shots and charges ask of him.
class Player_DarkStalker : public Player {
public:
    void ChargeBuffCheck() {}     // his damage rate grows while the press lasts
    void StaticAttack(Enemy&) {}  // lightning that jumps on from this one
    void Hide(float) {}           // for so many seconds

    float chargeDamageRate = 0, chargeDamageRateMax = 5, chargeDamageRateUnit = 1;  // now, at most, gained each second
    FIELD(std::vector<Projectiles>, AttackProjectilesType, {Projectiles::Projectile_Darkbullet});  // by skin
    FIELD(std::vector<ChargeProjectiles>, ChargeProjectilesType, {ChargeProjectiles{}});           // by skin, three grades each
};

class Player_DarkStalker_Attack : public AttackOf<Player_DarkStalker> {
public:
    void ShotMeets(Projectile& shot, Enemy& enemy, const NodeRef& place) override;
    void ShotKills() override { if (hero->Level() >= 2) hero->Hide(5); }
    bool IsPlainShot(const Projectile& shot) const override;
    void SkillChargeStart(Direction way) override;
    ChargeSign ChargeGrows(float pressed, int& step, float& fill) override;
    bool CastsEarly() const override { return true; }
};
