#pragma once

#include "composition/Managers.h"

// The dungeon's level, chosen in the camp.
// STAND-IN: has no more than others call so far.
class DungeonMasterManager : public Singleton<DungeonMasterManager> {
public:
    // Of the chosen level
    float goldRate = 1, EnemyHPRate = 1;
    float EnemyShieldRate = 0;   // percent, added
    int EnemyAttackDamage = 0;   // added
    int DungeonLevel = 0;        // 0 to 50
    float SpecialRoomRate = 0;   // percent, added to the chance of a special door
};
