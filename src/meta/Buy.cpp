#include "meta/Buy.h"

#include "data/ItemTypes.h"
#include "engine/Error.h"
#include "engine/Store.h"
#include "flow/GameManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

bool CanPay(const Price& price) {
    return services.Progression->Gold() >= price.gold && std::ranges::all_of(price.items, [](auto& part) {
        return services.Inventory->GetItemCount(part.first) >= part.second;
    });
}

bool Buy(const Price& price, const std::function<void()>& give) {
    Infomation& profile = *services.Progression;
    if (profile.Gold() < price.gold) return services.Ui->OpenNotEnoughGoldPopup(price.gold), false;
    for (auto [item, count] : price.items)
        if (services.Inventory->GetItemCount(item) < count) return services.Ui->OpenNotEnoughPopup(item, count), false;
    {
        Store::Transaction purchase;
        if (price.gold > 0) profile.Gold(profile.Gold() - price.gold);
        for (auto [item, count] : price.items) services.Inventory->AddItem(item, -count);
        give();
    }
    const bool isPaid = price.gold > 0 || !price.items.empty();
    if (isPaid) services.Sound->PlayOneShotSFX(services.Sound->itemPurchaseSFX);
    return true;
}

bool BuyForGood(const Price& price, const std::function<void()>& give) {
    Infomation& profile = *services.Progression;
    const int purse = profile.CheckPointGold;
    const bool isPaid = Buy(price, [&] {
        profile.CheckPointGold = std::max(purse - price.gold, 0);
        for (auto [item, count] : price.items) services.Inventory->AddToActiveCheckpointItemCount(item, -count);
        give();
    });
    if (isPaid && price.gold > purse) services.Game->TakeGoldAtFire(price.gold - purse);
    return isPaid;
}

void GiveForGood(InventoryItemType item, int count) {
    services.Inventory->AddItem(item, count);
    if (!services.Inventory->AddToActiveCheckpointItemCount(item, count)) throw Error("the camp fire can't keep " + std::string(Name(item)));
}

void GiveForGood(ItemType item, int count) {
    item == ItemType::Gold ? services.Progression->AddGold(count, true) : GiveForGood(*Same<InventoryItemType>(item), count);
}
