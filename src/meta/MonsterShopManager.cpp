#include "meta/MonsterShopManager.h"

#include "characters/Hits.h"
#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/MonsterShopData.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "engine/Random.h"
#include "flow/GameManager.h"
#include "meta/ArtifactManager.h"
#include "meta/Buy.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "meta/RewardOfferGrants.h"
#include "platform/Analytics.h"
#include "world/EventTokenManager.h"
#include "world/SoundManager.h"

COMPONENT(MonsterShopManager);

using enum MonsterShopItemType;
using Goods = MonsterShopData::Goods;

constexpr int essences = 5, bundle = 10;       // of one kind
constexpr float abyssExperience = 30;

static Player& Hero() { return *services.Game->CurPlayer(); }

// ---- The shelf ----

static bool IsStone(MonsterShopItemType good) { return good >= StoneA && good <= StoneH; }
static bool IsStoneAtMaxLevel(MonsterShopItemType good) {
    return IsStone(good) && ArtifactManager::StoneLevel(Int(good) - Int(StoneA)) >= ArtifactManager::HighestStoneLevel();
}

static bool IsOfAnotherFeast(MonsterShopItemType good) {
    if (good < FallToken || good > ChristmasToken) return false;
    const EventTokenManager& feast = *services.EventTokens;
    return !feast.eventTokenEvent || Name(good) != Name(feast.eventTokenType);
}

static Goods Offered(Goods goods) {
    std::erase_if(goods, [](MonsterShopItemType good) { return IsStoneAtMaxLevel(good) || IsOfAnotherFeast(good); });
    return goods;
}

static MonsterShopItemType TakeOne(Goods& goods) {
    if (goods.empty()) return Total;           // the place stays empty
    std::swap(Random::Of(goods), goods.back());
    const MonsterShopItemType good = goods.back();
    goods.pop_back();
    return good;
}

static void Fill(MonsterShopShelf& shelf) {
    const MonsterShopData& data = RecordOf<MonsterShopData>();
    const bool isCamp = services.Grid->IsAtHome();
    Goods goods = Offered(isCamp ? data.monsterShopLobbyItemType : data.monsterShopItemType);
    Goods gifts = Offered(isCamp ? data.monsterShopLobbySpecialItemType : data.monsterShopSpecialItemType);
    shelf.isFilled = true;
    shelf.isSpecial = Chance(data.specialItemRate) && !gifts.empty();
    for (int slot = 0; slot < shelf.slots; ++slot)
        shelf.itemList[static_cast<std::size_t>(slot)] = {TakeOne(shelf.isSpecial && slot == shelf.gift ? gifts : goods)};
}

MonsterShopShelf& MonsterShopManager::Here() {
    MonsterShopShelf& shelf = shelves[services.Grid->curMap];
    if (!shelf.isFilled) Fill(shelf);
    return shelf;
}

const MonsterShopShelf& MonsterShopManager::Shelf() { return Here(); }

void MonsterShopManager::ResetMonsterShop() {
    if (!Here().isRestocked) RewardOfferGrants::StoreResetReward();
}

void MonsterShopManager::ResetStore() {
    MonsterShopShelf& shelf = Here();
    Fill(shelf);
    shelf.isRestocked = true;
}

// ---- What a good costs ----

static MonsterShopItemType GoodOf(const MonsterShopShelf& shelf, int slot) { return shelf.itemList.at(static_cast<std::size_t>(slot)).itemType; }

bool MonsterShopManager::IsGift(int slot) { return Here().isSpecial && slot == MonsterShopShelf::gift; }

int MonsterShopManager::PriceOf(int slot) {
    const MonsterShopItemType good = GoodOf(Here(), slot);
    return good == Total || IsGift(slot) || services.Buffs->Has(SynergyType::GoldSpoon) ? 0 : RecordOf<MonsterShopData>().monsterShopItemPrice[good];
}

bool MonsterShopManager::IsSoldOut(int slot) {
    const MonsterShopItemType good = GoodOf(Here(), slot);
    const bool isWasted = good <= HP3 && Hero().FightsOnShield();
    return good == Total || Here().itemList[static_cast<std::size_t>(slot)].isPurchase || isWasted || IsStoneAtMaxLevel(good);
}

// ---- It changes hands ----

void MonsterShopManager::PurchaseItem(int slot) {
    if (IsSoldOut(slot)) return;
    if (IsGift(slot)) return RewardOfferGrants::StoreGetItemReward();
    const int price = PriceOf(slot);
    if (GetItem(slot, price) && price > 0) services.Analytics->ItemPurchased("MonsterShop", Name(GoodOf(Here(), slot)), 1, price, "Gold");
}

void MonsterShopManager::RewardItemAD() {
    if (IsGift(MonsterShopShelf::gift) && !IsSoldOut(MonsterShopShelf::gift)) GetItem(MonsterShopShelf::gift, 0);
}

// What is stored is paid and given in one; what only lives in memory follows once that is certain.
bool MonsterShopManager::GetItem(int slot, int price) {
    MonsterShopList& offer = Here().itemList.at(static_cast<std::size_t>(slot));
    const auto buy = offer.itemType == AbyssEssence ? BuyForGood : Buy;
    if (!buy({.gold = price}, [&] { Keep(offer.itemType); })) return false;
    offer.isPurchase = true;
    if (price == 0) services.Sound->PlayOneShotSFX(services.Sound->itemPurchaseSFX);
    if (offer.itemType == PhotonCore || offer.itemType == AbyssEye) services.Sound->PlayOneShotSFX(services.Sound->getItemSFX);  // both are rare
    if (offer.itemType == AbyssEssence) {      // he keeps it, should he get up at his fire
        MonsterShopShelf& there = atFire.shelves[services.Grid->curMap];
        if (!there.isFilled) there = Here();
        there.itemList[static_cast<std::size_t>(slot)].isPurchase = true;
    }
    Serve(offer.itemType);
    return true;
}

void MonsterShopManager::Keep(MonsterShopItemType good) {
    if (good <= Shield4) return;
    if (good == AbyssEssence) {
        const PlayerType hero = services.Game->selectedPlayerType;
        Infomation::playerAbyssExperience[hero] += abyssExperience;
        return services.Progression->AbyssLevelInit(hero);
    }
    if (IsStone(good)) return services.Artifacts->AddStone(Int(good) - Int(StoneA), 1);
    // All others lie in the inventory, under the same name.
    constexpr std::string_view manyOf = "_10Bundle";
    std::string_view name = Name(good);
    const bool areMany = name.ends_with(manyOf);
    if (areMany) name.remove_suffix(manyOf.size());
    services.Inventory->AddItem(Parse<InventoryItemType>(name).value(), areMany ? bundle : name.starts_with("MonsterEssence") ? essences : 1);
}

const Gain* MonsterShopManager::MealOf(MonsterShopItemType good) {
    static const Gain meals[] = {              // HP1 to Shield4
        {.heal = 1, .isFood = true, .from = Gain::Good}, {.heal = 2, .isFood = true, .from = Gain::Good}, {.heal = 3, .from = Gain::Good},
        {.maxHP = 1, .isFood = true, .from = Gain::Good}, {.shield = 2, .from = Gain::Good}, {.shield = 4, .from = Gain::Good}};
    return good <= Shield4 ? &meals[Int(good)] : nullptr;
}

void MonsterShopManager::Serve(MonsterShopItemType good) {
    if (!MealOf(good)) return;
    const Gain& meal = *MealOf(good);
    Player& hero = Hero();
    hero.MaxHP -= Give(hero, meal);            // it is counted here
    if (hero.LivesOnOnePoint()) return;
    purchaseHP += meal.maxHP;
    if (hero.CarriesShield()) purchaseShield += meal.shield;
}
