#pragma once

#include "composition/Managers.h"

// The treasure chest in the camp.
// STAND-IN: has no more than others call so far.
class TreasureManager : public Singleton<TreasureManager> {
public:
    int ChestLevel = 0;
    int PlusHP = 0, PlusShield = 0;           // the chest's gift for this run
    float PlusShieldRate = 0;                 // percent
};
