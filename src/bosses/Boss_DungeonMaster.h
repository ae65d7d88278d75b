#pragma once

#include "enemies/Enemy.h"

// The prince or the princess, who comes back once.
// STAND-IN: has no more than others call so far.
class Boss_DungeonMaster : public Enemy {
public:
    bool IsAttackAble() const override { return phase >= 1; }
    bool IsAttackAbleVision() const override { return phase >= 1; }
    void Revive() {}  // as the next phase
    int phase = 1;
};
