#pragma once

#include "composition/Managers.h"
#include "data/NPCTypes.h"

// A captive waits in it, and the doors stay shut until it is free.
// STAND-IN: comes with its own rules.
class Cage : public Component {
public:
    void Init(NPCType) {}  // who waits
    void OpenCage() {}
};
