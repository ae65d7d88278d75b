#pragma once

#include "data/InventoryItem.h"
#include "engine/Saved.h"
#include "framework/Managers.h"

// Items and currencies, kept as one text ("SilverKey_10;Hourglass_3"). A copy of it is taken at each camp fire, so that
// a revival there can roll the inventory back.
class InventoryManager : public Singleton<InventoryManager> {
public:
    InventoryManager();
    void OnCreated() override;
    void OnFirstFrame() override;
    void Load();

    void AddItem(InventoryItemType item, int addCount) { AddItem(item, addCount, true); }  // a negative count spends
    void AddItemWithoutPresentation(InventoryItemType item, int addCount) { AddItem(item, addCount, false); }
    void SetItem(InventoryItemType item, int setCount);
    bool ItemExist(InventoryItemType item) const;
    int GetItemCount(InventoryItemType item) const;
    int GetItemCount(ItemType item) const;        // those that lie in the inventory, too
    const std::vector<InventoryItem>& InventoryList() const { return inventoryList; }
    void InventoryInit();                         // writes it again
    // Sets a count, once: the receipt says that it was done. Never throws.
    bool TrySetItemDurably(InventoryItemType item, int setCount, const std::string& receiptKey = {}, const std::string& receiptValue = {});

    // Counts that displays follow. Setting one changes neither the list nor what is stored.
    const std::array<int, 4>& Key() const { return key; }  // by LockType
    void Key(const std::array<int, 4>& counts);
    int Amount(InventoryItemType item) const { return GetItemCount(item); }  // the same for every currency
    int Hourglass() const, SkinToken() const, Chaosshard() const, SpiritCore() const, ArcadeCoin() const, WeeklyTicket() const;
    int FallToken() const, HalloweenToken() const, ChristmasToken() const;
    // Panels look for themselves: a new item needs none of these.
    Event<> ArtifactChange, KeyChange, HourglassChange, SkinTokenChange, ChaosshardChange, SpiritCoreChange, ArcadeCoinChange, WeeklyTicketChange,
        EventTokenChange;

    // The copy at the last camp fire of the run
    Unsaved<std::string> CheckPointInventory;
    void KeepRun() { CheckPointInventory = stored(); }
    void RestoreRun();
    int GetActiveCheckpointItemCount(InventoryItemType item) const;
    bool AddToActiveCheckpointItemCount(InventoryItemType item, int delta);  // what is given now survives a roll-back
    bool TrySetActiveCheckpointItemCount(InventoryItemType item, int expectedCount, int targetCount);

    static InventoryItemGrade GradeOf(InventoryItemType item);
    static inline Saved<int> inventorySlotCount{"InventorySlotCount", 28};

private:
    struct Totals;
    static Totals ParseTotals(const std::string& text);
    static std::string TextOf(const Totals& totals);
    void AddItem(InventoryItemType item, int addCount, bool showPresentation);
    void InventoryDataSet();
    void ApplyInventoryTotals(const Totals& totals);
    void Sync(InventoryItemType item, bool notify);
    void NotifyAll();
    InventoryItem* Entry(InventoryItemType item, bool addUp);  // folds entries of one type into the first
    void ReadAgain();
    void ShowChange(bool isNew, const char* what = "UI");

    static inline Saved<std::string> stored{"Inventory"};
    std::vector<InventoryItem> inventoryList;     // in the order in which they came
    std::array<int, 4> key{};
};
