#pragma once

#include <functional>
#include <utility>
#include <vector>

enum class InventoryItemType : int;
enum class ItemType : int;

// What something costs: Price{.gold = 600}, Price{.items = {{InventoryItemType::SilverKey, 5}}}.
struct Price {
    int gold = 0;
    std::vector<std::pair<InventoryItemType, int>> items = {};
};

bool CanPay(const Price& price);

// Takes the price and gives what it buys: both or neither, also on the disk. Who can't pay is told what is missing, and it
// answers false. `give` must not wait; a gift has no price, and its `give` also writes what uses it up, such as the day:
//
//     if (Buy({.items = {{SilverKey, 5}}}, [] { services.Inventory->AddItem(GoldKey, 1); })) Celebrate(services.Sound->knightSFX);
bool Buy(const Price& price, const std::function<void()>& give);

// The same for what he keeps even if he goes back to his last camp fire: what that keeps pays, too, or he'd have his gold back.
bool BuyForGood(const Price& price, const std::function<void()>& give);

// Gives gold or an item for good: also to what the last camp fire keeps, so that he has it still if he goes back there.
void GiveForGood(ItemType item, int count);
void GiveForGood(InventoryItemType item, int count);
