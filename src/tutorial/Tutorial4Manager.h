#pragma once

#include "composition/Managers.h"

// A first-time guide.
// STAND-IN: has no more than others call so far.
class Tutorial4Manager : public Singleton<Tutorial4Manager> {
public:
    Routine Tutorial() { co_return; }  // its next words
    int tutorialTextIndex = 0;
};
