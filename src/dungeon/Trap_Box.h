#pragma once

#include "dungeon/Trap.h"

// Turns into a pooled box or mimic when its room starts. The grid has chosen which when it built the room.
class Trap_Box : public TrapRuntimeBehaviour {
public:
    void OnFirstFrame() override;
    BoxType boxType = BoxType::Box_Bronze;
};
