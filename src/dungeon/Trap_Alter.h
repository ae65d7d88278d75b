#pragma once

#include "dungeon/Trap.h"

// An altar that gives a blessing.
// STAND-IN: altars come with the blessings.
class Trap_Alter : public TrapRuntimeBehaviour {
public:
    bool IsOff = true, IsBreak = false;
    int ReviveCount = 0;
};
