#pragma once

#include "composition/Managers.h"
#include "engine/Saved.h"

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

    // ---- From the camp straight into the dwarf's passage, once in a run (DungeonMasterManager_ShortCut.cpp) ----
    static constexpr int shortCutPrice = 300;
    void UseShortCutGold();
    void UseShortCutADReward();  // free
    bool UsedShortCut() const { return usedShortCut; }

private:
    void BeginShortCut(bool chargeGold);
    Unsaved<bool> usedShortCut;
};
