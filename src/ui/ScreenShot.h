#pragma once

#include "composition/Managers.h"

// Keeps pictures of the screen for the result.
// STAND-IN: has no more than others call so far.
class ScreenShot : public Singleton<ScreenShot> {
public:
    Routine TakeScreenShot(float) { co_return; }  // after so many seconds
};
