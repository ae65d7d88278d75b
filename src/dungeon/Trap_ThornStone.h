#pragma once

#include "dungeon/Trap.h"

// Hurts whoever walks into it.
// STAND-IN: has no more than others call so far.
class Trap_ThornStone : public TrapRuntimeBehaviour {
public:
    void Attack() {}
};
