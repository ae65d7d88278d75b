#pragma once

#include "characters/Player.h"

struct ChargeProjectiles {
    FIELD(std::vector<Projectiles>, ProjectileTypes,
          {Projectiles::Projectile_DarkbulletLv1, Projectiles::Projectile_DarkbulletLv2, Projectiles::Projectile_DarkbulletLv3});
};

// STAND-IN: has only what the rules of shots and charges ask of him.
class Player_DarkStalker : public Player {
public:
    void ShotMeets(Projectile& shot, Enemy& enemy, const NodeRef& place) override;
    void ShotKills() override { if (Level() >= 2) Hide(5); }
    bool IsPlainShot(const Projectile& shot) const override;
    void ChargeStarts() override { ChargeBuffCheck(); }
    ChargeSign ChargeGrows(float pressed, int& step, float& fill) override;
    bool CastsEarly() const override { return true; }
    void ChargeBuffCheck() {}     // his damage rate grows while the press lasts
    void StaticAttack(Enemy&) {}  // lightning that jumps on from this one
    void Hide(float) {}           // for so many seconds

    float chargeDamageRate = 0, chargeDamageRateMax = 5, chargeDamageRateUnit = 1;  // now, at most, gained each second
    FIELD(std::vector<Projectiles>, AttackProjectilesType, {Projectiles::Projectile_Darkbullet});  // by skin
    FIELD(std::vector<ChargeProjectiles>, ChargeProjectilesType, {ChargeProjectiles{}});           // by skin, three grades each
};
