#pragma once

#include "composition/Managers.h"

// The levels of the abyss.
// STAND-IN: has no more than others call so far.
class AbyssManager : public Singleton<AbyssManager> {
public:
    int AbyssLevel = 0;
};
