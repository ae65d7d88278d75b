#pragma once

#include "dungeon/PerRoom.h"
#include "framework/Managers.h"

enum class MonsterShopItemType : int;

// One offer of the shop.
struct MonsterShopList {
    MonsterShopItemType itemType{};            // Total: nothing
    bool isPurchase = false;                   // since the shop was last restocked
};

// The monster scholar's shelf: three goods, of which the last is often a gift. He has one in the camp and one wherever he
// waits in the dungeon. Each room keeps its own, and it can be filled anew once.
struct MonsterShopShelf {
    static constexpr int slots = 3, gift = slots - 1;
    std::array<MonsterShopList, slots> itemList;
    bool isFilled = false, isSpecial = false, isRestocked = false;
};

// What the shop did for this run. A camp fire keeps it.
struct MonsterShopRun {
    PerRoom<MonsterShopShelf> shelves;
    int purchaseHP = 0, purchaseShield = 0;    // beside his own maximum and his first shield
};

class MonsterShopManager : public Singleton<MonsterShopManager>, public MonsterShopRun {
public:
    const MonsterShopShelf& Shelf();           // in the hero's room
    bool IsGift(int slot);
    int PriceOf(int slot);                     // gold; 0: it is free
    bool IsSoldOut(int slot);
    static const struct Gain* MealOf(MonsterShopItemType good);  // none: it is no health
    void PurchaseItem(int slot);
    void ResetMonsterShop();

    void RewardItemAD();                       // the gift is his
    void ResetStore();                         // the shelf is filled anew

    void KeepRun() { atFire = *this; }
    void RestoreRun() { static_cast<MonsterShopRun&>(*this) = atFire; }

private:
    MonsterShopShelf& Here();
    bool GetItem(int slot, int price);
    void Keep(MonsterShopItemType good);
    void Serve(MonsterShopItemType good);
    MonsterShopRun atFire;
};
