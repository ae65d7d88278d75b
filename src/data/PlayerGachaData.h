#pragma once

#include "data/PetTypes.h"
#include "data/PlayerTypes.h"
#include "engine/Records.h"
#include "engine/Table.h"

// What the roster gives, and for how much.
struct PlayerGachaData {
    template <class E>
    using Prices = Table<E, int>;
    FIELD(Prices<SpecialPlayerType>, specialPlayerPurchasePrice);            // gold
    FIELD(Prices<WeeklyRewardPlayerType>, weeklyRewardPlayerPurchasePrice);  // weekly tickets
    FIELD(bool, opensAllHeroes, true);  // from the start; else a player begins with a few, and wins the others
    FIELD(int, goldGachaPrice, 1000);
    FIELD(int, expBuyPrices, 2000);                                          // gold
    FIELD(int, petGachaSkinTokenPrice, 50);
    FIELD(std::vector<int>, petPurchaseSpiritCorePrice, {});                 // by grade, from grade 1
    FIELD(Prices<PetGrade4Type>, petPurchaseGoldPrice);
};
