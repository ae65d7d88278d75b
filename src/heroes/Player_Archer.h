#pragma once

#include "characters/Player.h"

// STAND-IN: has only what the rules of shots ask of him.
class Player_Archer : public Player {
public:
    void ShotMeets(Projectile& shot, Enemy& enemy, const NodeRef& place) override;
    bool ShotPierces(const Projectile& shot) const override;
    bool IsPlainShot(const Projectile& shot) const override;

    FIELD(std::vector<Projectiles>, AttackProjectilesType, {Projectiles::Projectile_Arrow});      // by skin
    FIELD(std::vector<Projectiles>, SkillProjectilesType, {Projectiles::Projectile_MagicArrow});
};
