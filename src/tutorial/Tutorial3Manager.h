#pragma once

#include "composition/Managers.h"

// A first-time guide.
// STAND-IN: has no more than others call so far.
class Tutorial3Manager : public Singleton<Tutorial3Manager> {
public:
    void ClearDoorPointer() {}         // the way out was found
    int tutorialTextIndex = 0;
};
