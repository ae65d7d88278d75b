#pragma once

#include "characters/Player.h"

struct ChargeProjectiles {
    FIELD(std::vector<Projectiles>, ProjectileTypes,
          {Projectiles::Projectile_DarkbulletLv1, Projectiles::Projectile_DarkbulletLv2, Projectiles::Projectile_DarkbulletLv3});
};

// STAND-IN: has only what the rules of shots ask of him.
class Player_DarkStalker : public Player {
public:
    void ShotMeets(Projectile& shot, Enemy& enemy, const NodeRef& place) override;
    void ShotKills() override { if (Level() >= 2) Hide(5); }
    bool IsPlainShot(const Projectile& shot) const override;
    void StaticAttack(Enemy&) {}  // lightning that jumps on from this one
    void Hide(float) {}           // for so many seconds

    FIELD(std::vector<Projectiles>, AttackProjectilesType, {Projectiles::Projectile_Darkbullet});  // by skin
    FIELD(std::vector<ChargeProjectiles>, ChargeProjectilesType, {ChargeProjectiles{}});           // by skin, three grades each
};
