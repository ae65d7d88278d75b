#pragma once

#include "enemies/Enemy.h"

// A box, until somebody opens it.
// STAND-IN: has no more than others call so far.
class Enemy_Mimic : public Enemy {
public:
    void WakeUp() {}
};
