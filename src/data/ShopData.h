#pragma once

#include "engine/Records.h"

// What the dungeon master sells for gold, one record for each InventoryItemType: in this order it stands in his shop.
struct ShopData {
    FIELD(int, count, 1);
    FIELD(int, gold);
};
