#pragma once

#include "characters/HeroAttack.h"

class Player_Dancer : public Player {
public:
    FIELD(bool, dancerLv5Passive, false);
};

// STAND-IN: throws no fans yet.
class Player_Dancer_Attack : public AttackOf<Player_Dancer> {
public:
    void SkillAttack(Character&) override {}
    void ShotHurts(Projectile& shot, Enemy& enemy) override;
    void FindFanTarget(Enemy&, int) {}       // the next fan of a chain, which has had so many
    void DancerLevel5Attack(Enemy&, int) {}
};
