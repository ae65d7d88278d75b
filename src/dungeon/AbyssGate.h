#pragma once

#include "dungeon/Gate.h"

// The exit toward the abyss.
class AbyssGate : public SwingingGate {
public:
    AbyssGate();
    void CheckOpen() override;

    FIELD(bool, IsLock, false);
};
