#pragma once

#include "characters/HeroAttack.h"

class Player_Monk : public Player {
public:
    int comboCount = 0;
};

// STAND-IN: has only what a bump asks of him.
class Player_Monk_Attack : public AttackOf<Player_Monk> {
public:
    void BumpStarts() override { if (hero->comboCount == 2) hero->thisAnimator->Play("KO"); }
};
