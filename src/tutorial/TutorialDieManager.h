#pragma once

#include "composition/Managers.h"

// A first-time guide.
// STAND-IN: has no more than others call so far.
class TutorialDieManager : public Singleton<TutorialDieManager> {
public:
    int tutorialTextIndex = 0;
};
