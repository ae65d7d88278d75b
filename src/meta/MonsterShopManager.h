#pragma once

#include "composition/Managers.h"

// The monsters' own shop in the camp.
// STAND-IN: has no more than others call so far.
class MonsterShopManager : public Singleton<MonsterShopManager> {
public:
    void ResetStore() {}                      // for the room where the scholar waits
    int purchaseHP = 0, purchaseShield = 0;   // bought for this run
};
