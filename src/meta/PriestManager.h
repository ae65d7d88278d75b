#pragma once

#include "composition/Managers.h"

// Blessings that are bought for a run.
// STAND-IN: has no more than others call so far.
class PriestManager : public Singleton<PriestManager> {
public:
    void BlessInit() {}                       // works out her blessing for the current hero
    void GetBless() {}
    int PlayerHP = 0, PlayerShield = 0, AttackDamage = 0;  // her blessing for the abyss
};
