#include "ui/ShopPanel.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "data/ItemTypes.h"
#include "data/NPCTypes.h"
#include "data/Pictures.h"
#include "data/ShopData.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "engine/Clock.h"
#include "engine/Script.h"
#include "engine/Tween.h"
#include "flow/GameManager.h"
#include "meta/Buy.h"
#include "meta/DialogManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "platform/Analytics.h"
#include "ui/BottomMenu.h"
#include "ui/ChestPanel.h"
#include "ui/GainPopup.h"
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
    ChestGift gift = ChestGift::Total;
    const NamedRecord<ShopData>* sold = nullptr;  // for gold; none: a gift
};

static std::vector<Good> Goods() {
    auto text = [](const std::string& key) { return services.Strings->GetString(key); };
    const ChestData& chest = TreasureManager::DataOf(TreasureManager::ChestLevel());
    const bool hasBuff = TreasureManager::IsUnlocked(ChestGift::Buff);
    auto gift = [](ChestGift kind) {
        const int hours = static_cast<int>(services.RewardOffers->HoursBetween(TreasureManager::OfferOf(kind)));
        const bool isGrown = TreasureManager::ChestLevel() == TreasureManager::maxLevel;  // then no gift makes it give more
        return isGrown ? services.Strings->GetString("ChestAgain", hours * 60) : services.Strings->GetString("ShopGift", hours);
    };
    std::vector<Good> goods{
        {ShopSection::Gold, services.Ui->GetItemSprite(ItemType::Gold, chest.gold), chest.gold, text("Item_Gold_Name"), gift(ChestGift::Gold), ChestGift::Gold},
        {ShopSection::Hourglass, "Item_Hourglass", chest.hourglasses, text("Item_Hourglass_Name"), gift(ChestGift::Hourglass), ChestGift::Hourglass},
        {ShopSection::None, "ChestBuff", 0, text("ChestBuff_Title"), text(hasBuff ? "ShopBuff" : "ShopBuffLocked"), ChestGift::Buff}};
    for (auto& sold : AllRecords<ShopData>()) {
        const std::string key = "Item_" + sold.name;
        goods.push_back({Parse<ShopSection>(sold.name).value_or(ShopSection::None), key, sold.record.count, text(key + "_Name"), text(key + "_Info"), ChestGift::Total, &sold});
    }
    return goods;
}

static int PriceOf(const Good& good) { return good.sold ? good.sold->record.gold : 0; }
static bool IsLocked(const Good& good) { return !good.sold && !TreasureManager::IsUnlocked(good.gift); }
static std::string TimeTo(const Good& good) { return good.sold ? "" : services.RewardOffers->TimeTo(TreasureManager::OfferOf(good.gift)); }
static bool CanTake(const Good& good) { return !IsLocked(good) && TimeTo(good).empty(); }

static void ShowPrice(Object& tag, const Good& good) {
    PriceTag& price = *tag.Find<PriceTag>();
    price.Show({.gold = PriceOf(good)});
    if (const std::string wait = TimeTo(good); !wait.empty()) price.ShowWait(wait);
}

bool ShopPanel::Sells(ShopSection section) {
    return std::ranges::any_of(Goods(), [=](auto& good) { return section != ShopSection::None && good.section == section && CanTake(good); });
}

// ---- The window ----

void ShopPanel::OnEnabled() {
    chosen = none;
    ServicePanel::OnEnabled();
    above->sprite = "Portrait_" + NPC::PictureOf(NPCType::DungeonMaster);
    const bool isFree = Infomation::IsFree(NPCType::DungeonMaster);  // who still sits in a cage keeps no shop
    above->ThisObject().SetActive(isFree);
    shadow->SetActive(isFree);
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
    const bool isGift = chosen != none && !all[static_cast<std::size_t>(chosen)].sold;
    buy->interactable = canBuy;
    buy->ThisObject().Child("Label")->Find<Text>()->Key(isGift ? "TakeGift" : "Buy");
    Object& price = *buy->ThisObject().Child("Price");
    price.SetActive(canBuy);
    if (!canBuy) return ShowReach(*buy, true);
    const Good& good = all[static_cast<std::size_t>(chosen)];
    ShowReach(*buy, IsWithinReach({.gold = PriceOf(good)}));
    ShowPrice(price, good);
}

void ShopPanel::Look(int place) {
    const Good good = Goods().at(static_cast<std::size_t>(place));
    chosen = place;
    Tell(good.picture, good.name, good.info);
    Refresh();
}

static bool Sell(const NamedRecord<ShopData>& sold) {
    const InventoryItemType item = Parse<InventoryItemType>(sold.name).value();
    const ShopData& offer = sold.record;
    if (!BuyForGood({.gold = offer.gold}, [&] { GiveForGood(item, offer.count); })) return false;
    services.Analytics->ItemPurchased("Shop", Name(item), offer.count, offer.gold, "Gold");
    services.Ui->Get<GainPopup>().Show("Item_" + sold.name + "_Name", {{PictureOf(item), offer.count, InventoryManager::GradeOf(item)}});
    return true;
}

void ShopPanel::Purchase() {
    if (chosen == none || selling.IsRunning()) return;
    const Good good = Goods().at(static_cast<std::size_t>(chosen));
    if (!CanTake(good)) return;
    if (good.sold ? Sell(*good.sold) : ChestPanel::Take(good.gift)) selling = Start(ShowSold());
    Refresh();
}

// For a moment nothing else is sold: a second touch in haste costs nothing. The game may stand still meanwhile.
Routine ShopPanel::ShowSold() {
    constexpr float seconds = 0.4f;
    Tween::PunchScale(*goods->Child(chosen).Child("Icon"), {0.4f, 0.4f}, seconds).SetUnscaled();
    co_await WaitFor{.seconds = seconds, .realTime = true};
}

// ---- The way there ----

bool ShopButton::CanOpenNPCShopFromMenu() {
    return services.Game->FloorStart() && Clock::timeScale > 0 && services.Grid->IsAtHome() &&
           Infomation::IsFree(NPCType::DungeonMaster) && services.Ui->Get<BottomMenu>().CanToggleUnderPanelNow() && !services.Ui->HasOpenPopup();
}

void ShopButton::Refresh() { Shop->SetActive(CanOpenNPCShopFromMenu()); }

void ShopButton::OpenNPCShopFromMenu() {
    if (CanOpenNPCShopFromMenu()) services.Dialogs->Greet(NPCType::DungeonMaster);
}

// ---- For programs that play ----

static const ScriptState shopState([](nlohmann::json& state) {
    if (!services.Ui || !services.Game || !IsShown(&services.Ui->Get<ShopPanel>().ThisObject())) return;
    for (const Good& good : Goods())
        state["shop"].push_back({{"good", good.sold ? good.sold->name : fmt::format("Gift_{}", Name(good.gift))}, {"count", good.count}, {"price", PriceOf(good)}, {"sold", !CanTake(good)}});
});
