#pragma once

#include "characters/HeroAttack.h"

// STAND-IN: has only what the rules of shots ask of him.
class Player_Pirate : public Player {
public:
    FIELD(std::vector<Projectiles>, SkillProjectilesType, {Projectiles::Projectile_PirateSlug});          // by skin
    FIELD(std::vector<Projectiles>, ShellFragmentsProjectilesType, {Projectiles::Projectile_PirateSlug});
};

class Player_Pirate_Attack : public AttackOf<Player_Pirate> {
public:
    void ShotHurts(Projectile& shot, Enemy& enemy) override;

    std::vector<Ref<Enemy>> scarEnemyList;
};
