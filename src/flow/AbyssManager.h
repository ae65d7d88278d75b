#pragma once

#include "engine/Saved.h"
#include "framework/Managers.h"

// The levels of the abyss: how hard the player wants it, how hard he may have it, and what each level gives its monsters.
class AbyssManager : public Singleton<AbyssManager> {
public:
    static constexpr int hardcore = 100, abyssLevelMax = 9999;
    static inline Saved<int> AbyssLevel{"AbyssLevel"};
    static int AbyssLevelLimit() { return std::max<int>(levelLimit, 100); }  // he may choose up to it
    static void AbyssLevelLimit(int value) { levelLimit = std::min(value, abyssLevelMax); }
    static void RaiseLimit();                          // for who has won at it, at once: he may choose another level on his way
    static inline int untoldLimit = 0;                 // the one before, until he has been told
    static bool IsHardcore() { return AbyssLevel >= hardcore; }

    static inline Saved<int> AbyssEnter{"AbyssEnter"}, AbyssClear{"AbyssClear"};  // 1: once entered, once cleared
    static inline Saved<bool> AbyssEyeClear{"AbyssEyeClear"};

    // For each level, or for each step of levels, up to a limit
    float AbyssLevelEnemyHPRate = 0.02f, AbyssLevelEnemyExperienceRate = 0.01f;
    int AbyssLevelEnemyAttackDamage = 1, abyssLevelEnemyAttackDamageStep = 40;
    float AbyssLevelEnemyMoveSpeedRate = 0.01f, AbyssLevelEnemyMoveSpeedMaxRate = 0.5f;
    int abyssLevelEnemyMoveSpeedRateStep = 10;
    float AbyssLevelEnemyAttackSpeedRate = 0.005f, AbyssLevelEnemyAttackSpeedMaxRate = 0.25f;
    int abyssLevelEnemyAttackSpeedRateStep = 10;
    float AbyssSpecialEnemyMapTimePlus = 0.1f;         // s for each level, in its fights against time
    static constexpr int middleSaveLoadPrice = 100;    // gold for each blessing of a saved run

    void WeaknessOn();                                 // tells that this floor's monsters are weaker

private:
    Routine WeaknessOnOff();
    static inline Saved<int> levelLimit{"AbyssLevelLimit", 100};
};
