#pragma once

#include "composition/Managers.h"

// The levels of the abyss.
// STAND-IN: has no more than others call so far.
class AbyssManager : public Singleton<AbyssManager> {
public:
    void WeaknessOn() {}               // its sign, for a moment
    int AbyssLevel = 0;
    int AbyssEnter = 0, AbyssClear = 0;  // 1: once entered, once cleared
};
