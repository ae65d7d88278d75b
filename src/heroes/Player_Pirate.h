#pragma once

#include "characters/Player.h"

// STAND-IN: has only what the rules of shots ask of him.
class Player_Pirate : public Player {
public:
    void ShotHurts(Projectile& shot, Enemy& enemy) override;

    FIELD(std::vector<Projectiles>, SkillProjectilesType, {Projectiles::Projectile_PirateSlug});          // by skin
    FIELD(std::vector<Projectiles>, ShellFragmentsProjectilesType, {Projectiles::Projectile_PirateSlug});
    std::vector<Ref<Enemy>> scarEnemyList;
};
