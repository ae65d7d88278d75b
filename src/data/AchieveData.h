#pragma once

#include "data/InterfaceTypes.h"
#include "engine/Records.h"
#include "engine/Table.h"

// The count that each tier of an achievement asks for, from the first to the last. Play time counts in hours, the fast
// clears in minutes; what is achieved at once has one tier of 1.
struct AchieveData {
    using CheckPoints = Table<Achieve, std::vector<int>>;
    FIELD(CheckPoints, checkPoints);
    struct Reward { FIELD(int, medals); FIELD(int, gold); FIELD(int, skinTokens); FIELD(int, hourglasses); };
    FIELD(std::vector<Reward>, rewards);  // for so many kinds that are at their highest tier
    FIELD(int, fastPassTimeCheckPoint);  // s, within which a floor counts as passed fast
};
