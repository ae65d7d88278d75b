#pragma once

#include "composition/Managers.h"

// The levels of the abyss.
// STAND-IN: has no more than others call so far.
class AbyssManager : public Singleton<AbyssManager> {
public:
    void WeaknessOn() {}               // its sign, for a moment
    int AbyssLevel = 0;

    // How much stronger monsters are: for each level, or for each step of levels, up to a limit
    float AbyssLevelEnemyHPRate = 0.02f, AbyssLevelEnemyExperienceRate = 0.02f;
    int AbyssLevelEnemyAttackDamage = 1, abyssLevelEnemyAttackDamageStep = 40;
    float AbyssLevelEnemyMoveSpeedRate = 0.01f, AbyssLevelEnemyMoveSpeedMaxRate = 0.5f;
    int abyssLevelEnemyMoveSpeedRateStep = 10;
    float AbyssLevelEnemyAttackSpeedRate = 0.005f, AbyssLevelEnemyAttackSpeedMaxRate = 0.25f;
    int abyssLevelEnemyAttackSpeedRateStep = 10;
    float AbyssSpecialEnemyMapTimePlus = 0.1f;  // s for each level, in its fights against time
    int AbyssEnter = 0, AbyssClear = 0;  // 1: once entered, once cleared
    bool AbyssEyeClear = false;          // in this run
};
