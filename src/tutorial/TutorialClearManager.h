#pragma once

#include "composition/Managers.h"

// A first-time guide.
// STAND-IN: has no more than others call so far.
class TutorialClearManager : public Singleton<TutorialClearManager> {
public:
    int tutorialTextIndex = 0;
    void Tutorial() {}                         // its next words
};
