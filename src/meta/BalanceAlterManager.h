#pragma once

#include "composition/Managers.h"

// The altar that blesses and curses.
// STAND-IN: has no more than others call so far.
class BalanceAlterManager : public Singleton<BalanceAlterManager> {
public:
    float EnemyHPRate = 1;
    void BalanceAlterClear() {}
};
