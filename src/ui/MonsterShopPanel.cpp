#include "ui/MonsterShopPanel.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "data/ItemTypes.h"
#include "data/NPCTypes.h"
#include "data/Pictures.h"
#include "data/StringManager.h"
#include "engine/Script.h"
#include "flow/GameManager.h"
#include "meta/ArtifactManager.h"
#include "meta/Buy.h"
#include "meta/MonsterShopManager.h"
#include "ui/Alram.h"
#include "ui/ArtifactTexts.h"
#include "ui/GainText.h"
#include "ui/PriceTag.h"
#include "ui/UIManager.h"

COMPONENT(MonsterShopPanel);

static MonsterShopItemType GoodAt(int slot) { return services.MonsterShop->Shelf().itemList.at(static_cast<std::size_t>(slot)).itemType; }

void MonsterShopPanel::OnEnabled() {
    chosen = none;
    ServicePanel::OnEnabled();
}

void MonsterShopPanel::Refresh() {
    MonsterShopManager& shop = *services.MonsterShop;
    for (int slot = 0; slot < MonsterShopShelf::slots; ++slot) {
        Object& card = goods->Child(slot);
        const MonsterShopItemType good = GoodAt(slot);
        const bool isSold = shop.IsSoldOut(slot);
        card.Find<Image>()->sprite = Sprite(slot == chosen ? "UI_CardSelected" : "UI_Card");
        Image& picture = *card.Child("Icon")->Find<Image>();
        picture.ThisObject().SetActive(good != MonsterShopItemType::Total);
        if (good != MonsterShopItemType::Total) picture.sprite = Sprite(PictureOf(good));
        picture.colour.a = isSold ? 0.35f : 1;
        card.Child("Gift")->SetActive(shop.IsGift(slot) && !isSold);
        card.Child("Sold")->SetActive(isSold);
        card.Child("Price")->SetActive(!isSold);
        card.Child("Price")->Find<PriceTag>()->Show({.gold = shop.PriceOf(slot)});
    }
    const bool canBuy = chosen != none && !shop.IsSoldOut(chosen);
    buy->interactable = canBuy;
    Object& price = *buy->ThisObject().Child("Price");
    price.SetActive(canBuy);
    if (canBuy) price.Find<PriceTag>()->Show({.gold = shop.PriceOf(chosen)});
    ShowReach(*buy, !canBuy || IsWithinReach({.gold = shop.PriceOf(chosen)}));
    restock->interactable = !shop.Shelf().isRestocked;
}

void MonsterShopPanel::Look(int slot) {
    const MonsterShopItemType good = GoodAt(slot);
    if (good == MonsterShopItemType::Total) return;
    chosen = slot;
    const std::string key = fmt::format("MonsterShopItem_{}_", Name(good));
    const int stone = Int(good) - Int(MonsterShopItemType::StoneA);
    if (stone >= 0 && stone < ArtifactManager::stones) Tell(StonePicture(stone), StoneName(stone), StoneDoes(stone));
    else if (const Gain* meal = MonsterShopManager::MealOf(good)) Tell(PictureOf(good), services.Strings->GetString(key + "Name"), GainText(*meal));
    else Tell(PictureOf(good), services.Strings->GetString(key + "Name"), services.Strings->GetString(key + "Info"));
    Refresh();
}

void MonsterShopPanel::PurchaseItem() {
    if (chosen != none) services.MonsterShop->PurchaseItem(chosen);
    Refresh();
}

void MonsterShopPanel::ResetMonsterShop() {
    services.Alert->Open([this] {
        services.MonsterShop->ResetMonsterShop();
        OnEnabled();
    }, services.Strings->GetString("RestockQuestion"), 2);
}

static const ScriptState shopState([](nlohmann::json& state) {
    if (!services.Game || services.Game->selectedNPC != NPCType::MonsterScholar || !IsShown(&services.Ui->Get<MonsterShopPanel>().ThisObject())) return;
    MonsterShopManager& shop = *services.MonsterShop;
    for (int slot = 0; slot < MonsterShopShelf::slots; ++slot)
        state["shop"].push_back({{"good", Name(GoodAt(slot))}, {"price", shop.PriceOf(slot)}, {"sold", shop.IsSoldOut(slot)}});
});
