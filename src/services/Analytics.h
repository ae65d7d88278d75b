#pragma once

#include "composition/Managers.h"

// Reports of how the game is played.
// STAND-IN: has no more than others call so far.
class Analytics : public Singleton<Analytics> {
public:
};
