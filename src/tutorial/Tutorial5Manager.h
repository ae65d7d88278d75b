#pragma once

#include "composition/Managers.h"

// A first-time guide.
// STAND-IN: has no more than others call so far.
class Tutorial5Manager : public Singleton<Tutorial5Manager> {
public:
    int tutorialTextIndex = 0;
};
