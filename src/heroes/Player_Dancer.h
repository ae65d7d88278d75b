#pragma once

#include "characters/HeroAttack.h"

// STAND-IN: has only what the rules of shots ask of her.
class Player_Dancer : public Player {
public:
    void ShotHurts(Projectile& shot, Enemy& enemy) override;

    FIELD(bool, dancerLv5Passive, false);
};

// STAND-IN: throws no fans yet.
class Player_Dancer_Attack : public HeroAttack {
public:
    void SkillAttack(Character&) override {}
    void FindFanTarget(Enemy&, int) {}       // the next fan of a chain, which has had so many
    void DancerLevel5Attack(Enemy&, int) {}
};
