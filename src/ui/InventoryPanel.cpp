#include "ui/InventoryPanel.h"

#include <fmt/format.h>

#include "data/ItemGroups.h"
#include "data/ItemTypes.h"
#include "data/Pictures.h"
#include "data/StringManager.h"
#include "flow/ArcadeManager.h"
#include "meta/InventoryManager.h"
#include "ui/InfoPopup.h"
#include "ui/UIManager.h"

COMPONENT(InventoryPanel);

// "X 999", "X 1K", "X 2.5K"
static std::string CountText(int count) {
    if (count < 1000) return fmt::format("X {}", count);
    return fmt::format("X {}K", services.Strings->Number((count + 50) / 100 / 10.0));
}

void InventoryPanel::InventoryInit() {
    const std::vector<InventoryItem>& items = services.Inventory->InventoryList();
    const int open = services.Inventory->inventorySlotCount;
    while (slots->ChildCount() < open + lockedSlots) slots->Child(0).Copy(&*slots);
    for (int i = 0; i < slots->ChildCount(); ++i) {
        Object& slot = slots->Child(i);
        const bool isFull = i < std::min(open, static_cast<int>(items.size()));
        slot.Child("Lock")->SetActive(i >= open);
        slot.Child("Item")->SetActive(isFull);
        slot.Find<Image>()->sprite = Sprite(isFull ? PictureOf(items[static_cast<std::size_t>(i)].itemData.grade) : "UI_PanelInside");
        if (!isFull) continue;
        const auto& [data, count] = items[static_cast<std::size_t>(i)];
        const Sprite picture(PictureOf(data.type));
        slot.Child("Item")->Find<Image>()->sprite = picture;
        slot.Child("Item")->Child("Count")->Find<Text>()->Set(CountText(count));
        services.Ui->Get<InfoPopup>().ShowFor(*slot.Child("Item")->Find<PointerEvents>(), this,
                                              [picture, type = data.type] {
            const std::string key = "Item_" + std::string(Name(type));
            std::string info = services.Strings->GetString(key + "_Info");
            if (type == InventoryItemType::ArcadeCoin) info += "\n" + services.Arcade->ChargeText();
            return InfoPopup::Info{picture, services.Strings->GetString(key + "_Name"), info};
        });
    }
}

void InventoryPanel::PurchaseInventorySlot(int count) {
    const int row = slots->Find<LayoutGroup>()->columns;
    services.Inventory->inventorySlotCount += count;
    lockedSlots = std::max(0, lockedSlots - count);
    if (lockedSlots < row) lockedSlots += row;
    InventoryInit();
}
