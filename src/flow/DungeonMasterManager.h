#pragma once

#include "composition/Managers.h"

// The dungeon's level, chosen in the camp.
// STAND-IN: has no more than others call so far.
class DungeonMasterManager : public Singleton<DungeonMasterManager> {
public:
};
