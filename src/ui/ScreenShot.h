#pragma once

#include "engine/draw/Sprite.h"
#include "framework/Managers.h"

// The picture of the moment in which a run ended, or a boss fell: the hero and what was around him. Papers show it.
class ScreenShot : public Singleton<ScreenShot> {
public:
    Routine TakeScreenShot(float delay, bool isFoeAbove = false);  // s
    Sprite screenShot;                               // the last one, or none
    bool looksUp = false;                            // what there is to see lies above the hero
};
