#include "ui/ShopPanel.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "data/Infomation.h"
#include "data/InventoryManager.h"
#include "data/Pictures.h"
#include "data/ShopData.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "engine/Clock.h"
#include "engine/Script.h"
#include "flow/GameManager.h"
#include "meta/Buy.h"
#include "meta/DialogManager.h"
#include "services/Analytics.h"
#include "ui/BottomMenu.h"
#include "ui/ChestPanel.h"
#include "ui/PriceTag.h"
#include "ui/UIManager.h"
#include "world/NPC.h"

COMPONENT(ShopPanel);
COMPONENT(ShopButton);

// ---- What he has ----

struct Good {
    ShopSection section;
    Sprite picture;
    int count;                                 // 0: no number
    std::string name, info;
    int gold = 0;
    ChestGift gift = ChestGift::Total;         // none: it is sold
};

static std::vector<Good> Goods() {
    auto text = [](const std::string& key) { return services.Strings->GetString(key); };
    const ChestData& chest = TreasureManager::DataOf(TreasureManager::ChestLevel());
    const bool hasBuff = TreasureManager::IsUnlocked(ChestGift::Buff);
    std::vector<Good> goods{
        {ShopSection::Gold, services.Ui->GetItemSprite(ItemType::Gold, chest.gold), chest.gold, text("Item_Gold_Name"), text("ShopGift"), 0, ChestGift::Gold},
        {ShopSection::Hourglass, "Item_Hourglass", chest.hourglasses, text("Item_Hourglass_Name"), text("ShopGift"), 0, ChestGift::Hourglass},
        {ShopSection::None, "ChestBuff", 0, text("ChestBuff_Title"), text(hasBuff ? "ShopBuff" : "ShopBuffLocked"), 0, ChestGift::Buff}};
    for (auto& [item, offer] : AllRecords<ShopData>())
        goods.push_back({*Parse<ShopSection>(item), "Item_" + item, offer.count, text("Item_" + item + "_Name"), text("Item_" + item + "_Info"), offer.gold});
    return goods;
}

static bool IsGift(const Good& good) { return good.gift != ChestGift::Total; }
static bool IsLocked(const Good& good) { return IsGift(good) && !TreasureManager::IsUnlocked(good.gift); }
static std::string TimeTo(const Good& good) { return IsGift(good) ? services.RewardOffers->TimeTo(TreasureManager::OfferOf(good.gift)) : ""; }
static bool CanTake(const Good& good) { return !IsLocked(good) && TimeTo(good).empty(); }

static void ShowPrice(Object& tag, const Good& good) {
    PriceTag& price = *tag.Find<PriceTag>();
    price.Show({.gold = good.gold});
    if (!IsGift(good)) return;
    const std::string wait = TimeTo(good);
    price.coin->sprite = wait.empty() ? "UI_Gift" : "UI_Hourglass";
    price.number->Set(wait.empty() ? services.Strings->GetString("Free") : wait);
}

bool ShopPanel::Sells(ShopSection section) {
    return std::ranges::any_of(Goods(), [=](auto& good) { return section != ShopSection::None && good.section == section && CanTake(good); });
}

// ---- The window ----

void ShopPanel::OnEnabled() {
    chosen = none;
    ServicePanel::OnEnabled();
    above->sprite = "Portrait_" + NPC::PictureOf(NPCType::DungeonMaster);
}

// What costs nothing first
void ShopPanel::OpenSection(ShopSection section) {
    ThisObject().SetAsLastSibling();
    Open();
    const std::vector<Good> all = Goods();
    auto has = [&](const Good& good) { return good.section == section; };
    auto found = std::ranges::find_if(all, [&](auto& good) { return has(good) && CanTake(good); });
    if (found == all.end()) found = std::ranges::find_if(all, has);
    if (found != all.end()) Look(static_cast<int>(found - all.begin()));
}

void ShopPanel::Refresh() {
    const std::vector<Good> all = Goods();
    for (int place = 0; place < goods->ChildCount(); ++place) {
        const Good& good = all.at(static_cast<std::size_t>(place));
        Object& card = goods->Child(place);
        card.Find<Image>()->sprite = Sprite(place == chosen ? "UI_CardSelected" : "UI_Card");
        Image& picture = *card.Child("Icon")->Find<Image>();
        picture.sprite = good.picture;
        picture.colour.a = CanTake(good) ? 1 : 0.4f;
        card.Child("Count")->Find<Text>()->Set(good.count ? fmt::format("x{}", good.count) : "");
        card.Child("Lock")->SetActive(IsLocked(good));
        card.Child("Price")->SetActive(!IsLocked(good));
        ShowPrice(*card.Child("Price"), good);
    }
    const bool canBuy = chosen != none && CanTake(all[static_cast<std::size_t>(chosen)]);
    buy->interactable = canBuy;
    Object& price = *buy->ThisObject().Child("Price");
    price.SetActive(canBuy);
    if (!canBuy) return;
    const Good& good = all[static_cast<std::size_t>(chosen)];
    ShowPrice(price, good);
    buy->ThisObject().Child("Label")->Find<Text>()->Key(IsGift(good) ? "TakeGift" : "Buy");
}

void ShopPanel::Look(int place) {
    const Good good = Goods().at(static_cast<std::size_t>(place));
    chosen = place;
    Tell(good.picture, good.name, good.info);
    Refresh();
}

// Also what the last fire keeps pays and gets it: else who returns there has his gold back, and used the hourglass.
static void Sell(InventoryItemType item, const ShopData& offer) {
    const bool isPaid = Buy({.gold = offer.gold}, [&] {
        services.Inventory->AddItem(item, offer.count);
        if (!services.Game->checkPointMap) return;
        services.Inventory->AddToActiveCheckpointItemCount(item, offer.count);
        services.Progression->CheckPointGold = std::max(services.Progression->CheckPointGold - offer.gold, 0);
    });
    if (isPaid) services.Analytics->ItemPurchased("Shop", Name(item), offer.count, offer.gold, "Gold");
}

void ShopPanel::Purchase() {
    if (chosen == none) return;
    const Good good = Goods().at(static_cast<std::size_t>(chosen));
    if (!CanTake(good)) return;
    IsGift(good) ? void(ChestPanel::Take(good.gift)) : Sell(*Same<InventoryItemType>(good.section), RecordOf<ShopData>(Name(good.section)));
    Refresh();
}

// ---- The way there ----

bool ShopButton::CanOpenNPCShopFromMenu() {
    return services.Game->FloorStart() && Clock::timeScale > 0 && services.Grid->curMap && services.Grid->curMap->mapType == MapType::MapLobby &&
           services.Progression->npcEscape[NPCType::DungeonMaster] == 1 && services.Ui->Get<BottomMenu>().CanToggleUnderPanelNow() && !services.Ui->HasOpenPopup();
}

void ShopButton::Refresh() { Shop->SetActive(CanOpenNPCShopFromMenu()); }

void ShopButton::OpenNPCShopFromMenu() {
    if (CanOpenNPCShopFromMenu()) services.Dialogs->Greet(NPCType::DungeonMaster);
}

// ---- For programs that play ----

static const ScriptState shopState([](nlohmann::json& state) {
    if (!services.Ui || !services.Game || !IsShown(&services.Ui->Get<ShopPanel>().ThisObject())) return;
    for (const Good& good : Goods())
        state["shop"].push_back({{"good", IsGift(good) ? fmt::format("Gift_{}", Name(good.gift)) : std::string(Name(good.section))}, {"count", good.count}, {"price", good.gold}, {"sold", !CanTake(good)}});
});
