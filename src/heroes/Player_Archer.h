#pragma once

#include "characters/HeroAttack.h"

// STAND-IN: has only what the rules of shots ask of him.
class Player_Archer : public Player {
public:
    FIELD(std::vector<Projectiles>, AttackProjectilesType, {Projectiles::Projectile_Arrow});      // by skin
    FIELD(std::vector<Projectiles>, SkillProjectilesType, {Projectiles::Projectile_MagicArrow});
};

class Player_Archer_Attack : public AttackOf<Player_Archer> {
public:
    void ShotMeets(Projectile& shot, Enemy& enemy, const NodeRef& place) override;
    bool ShotPierces(const Projectile& shot) const override;
    bool IsPlainShot(const Projectile& shot) const override;
};
