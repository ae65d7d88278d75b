#pragma once

#include "engine/Records.h"

enum class DropItem : int;
void Read(Loading&, const Value&, DropItem&);  // for who needs no more than the name

// What a monster, a box or an obstacle can leave behind.
struct DropItems {
    FIELD(DropItem, item, {});    // gold
    FIELD(float, itemRate, 100);  // percent
    FIELD(int, itemMinCount, 1);
    FIELD(int, itemMaxCount, 1);  // included
};

// What many monsters have in common: one entry of it is drawn, or none.
struct LootData {
    FIELD(std::vector<DropItems>, items, {});
    FIELD(std::vector<DropItems>, prizes, {});  // and all of these, in any case
};
