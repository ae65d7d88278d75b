#pragma once

#include "composition/Managers.h"

// The camp's roster: heroes, their levels, skins and pets.
// STAND-IN: has no more than others call so far.
class PlayerSelect : public Singleton<PlayerSelect> {
public:
};
