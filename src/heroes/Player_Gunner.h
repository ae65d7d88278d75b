#pragma once

#include "characters/HeroAttack.h"

// STAND-IN: has only what the rules of shots ask of her.
class Player_Gunner : public Player {
public:
    void AimSkill() {}  // she takes aim, for a while

    FIELD(std::vector<Projectiles>, AttackProjectilesType, {Projectiles::Projectile_GunnerSlug});  // by skin
};

class Player_Gunner_Attack : public AttackOf<Player_Gunner> {
public:
    bool NeverMisses() const override { return missProjectile; }
    void ShotAimed(bool hasMissed) override { missProjectile = hasMissed; }
    void ShotKills() override { hero->AimSkill(); }
    bool IsPlainShot(const Projectile& shot) const override;

    bool missProjectile = false;  // her last shot missed: the next will not
};
