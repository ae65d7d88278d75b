#pragma once

#include "data/ItemTypes.h"
#include "engine/Records.h"
#include "engine/Table.h"

struct MonsterShopData {
    FIELD(float, specialItemRate, 70);  // %, that one of the offers is special

    using Prices = Table<MonsterShopItemType, int>;
    FIELD(Prices, monsterShopItemPrice);  // gold

    using Goods = std::vector<MonsterShopItemType>;
    FIELD(Goods, monsterShopLobbyItemType, {});
    FIELD(Goods, monsterShopLobbySpecialItemType, {});
    FIELD(Goods, monsterShopItemType, {});
    FIELD(Goods, monsterShopSpecialItemType, {});
    // In the abyss he sells what he does in the dungeon: these two change nothing
    FIELD(Goods, monsterShopAbyssItemType, {});
    FIELD(Goods, monsterShopAbyssSpecialItemType, {});
};
