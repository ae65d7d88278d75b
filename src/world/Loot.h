#pragma once

#include "framework/Managers.h"

class Item;
struct DropItems;

// Makes the items of a drop.
class Loot {
public:
    // The entry that chance picks: rates are added up in order, and what lies beyond 100 is never reached.
    static const DropItems* Draw(const std::vector<DropItems>& table);

    // None when the kind gives nothing now.
    Ref<Item> Drop(const DropItems& entry, Vec2 place, Object* parent) const;
    Ref<Item> DropGold(int amount, Vec2 place, Object* parent) const;
    int GoldAmount(int count) const;  // with all that raises it

};
