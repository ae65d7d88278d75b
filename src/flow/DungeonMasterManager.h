#pragma once

#include "composition/Managers.h"

// The dungeon's level, chosen in the camp.
// STAND-IN: has no more than others call so far.
class DungeonMasterManager : public Singleton<DungeonMasterManager> {
public:
    float goldRate = 1;          // of the chosen level
    int DungeonLevel = 0;        // 0 to 50
    float SpecialRoomRate = 0;   // percent, added to the chance of a special door
};
