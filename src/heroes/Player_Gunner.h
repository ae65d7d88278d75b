#pragma once

#include "characters/Player.h"

// STAND-IN: has only what the rules of shots ask of her.
class Player_Gunner : public Player {
public:
    bool NeverMisses() const override { return missProjectile; }
    void ShotAimed(bool hasMissed) override { missProjectile = hasMissed; }
    void ShotKills() override { AimSkill(); }
    bool IsPlainShot(const Projectile& shot) const override;
    void AimSkill() {}  // she takes aim, for a while

    FIELD(std::vector<Projectiles>, AttackProjectilesType, {Projectiles::Projectile_GunnerSlug});  // by skin
    bool missProjectile = false;  // her last shot missed: the next will not
};
