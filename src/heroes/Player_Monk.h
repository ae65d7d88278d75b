#pragma once

#include "characters/Player.h"

// STAND-IN: has only what a bump asks of him.
class Player_Monk : public Player {
public:
    void BumpStarts() override { if (comboCount == 2) thisAnimator->Play("KO"); }
    int comboCount = 0;
};
