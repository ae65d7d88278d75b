#pragma once

#include "composition/Managers.h"

// The blessings that can be offered, and those that the player owns.
// STAND-IN: has no more than others call so far.
class AlterManager : public Singleton<AlterManager> {
public:
};
