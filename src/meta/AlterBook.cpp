#include "meta/AlterBook.h"

#include <nlohmann/json.hpp>

#include "data/MonsterTypes.h"
#include "dungeon/GridManager.h"
#include "engine/Random.h"
#include "engine/Script.h"
#include "meta/AlterManager.h"
#include "meta/ArtifactManager.h"
#include "meta/Buy.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "meta/MonsterBookManager.h"
#include "ui/RelicPage.h"
#include "ui/UIManager.h"

COMPONENT(AlterBook);

static const RelicData& Data() { return RecordOf<RelicData>(); }

// ---- Bans ----

int AlterBook::BanPlaces() { return services.Alter->BanCount() + AlterManager::BanPlus; }
int AlterBook::BanPlaceLimit() { return services.Alter->BanCount() + static_cast<int>(Data().banPlusNeedGold.size()); }

int AlterBook::BanPlacePrice() {
    const auto bought = static_cast<std::size_t>(std::max(AlterManager::BanPlus(), 0));
    return bought < Data().banPlusNeedGold.size() ? Data().banPlusNeedGold[bought] : 0;
}

bool AlterBook::CanBan(AlterType relic) {
    if (!services.Grid->IsAtHome() || !AlterManager::owned.Has(relic)) return false;
    return AlterManager::banned.Has(relic) || static_cast<int>(AlterManager::banAlterList().size()) < BanPlaces();
}

void AlterBook::BanAlter(AlterType relic) {
    if (CanBan(relic)) AlterManager::banned.Set(relic, !AlterManager::banned.Has(relic));
}

void AlterBook::PlusBanCount() {
    const int price = BanPlacePrice();
    if (price == 0) return;
    BuyForGood({.gold = price}, [] { ++AlterManager::BanPlus; });
}

bool AlterBook::UpgradeBans() {
    const auto& slain = MonsterBookManager::monsterExperience;
    constexpr int masters = 3;                 // the artifact that he leaves
    const bool hasWon = slain[MonsterType::Prince] > 0 || slain[MonsterType::Princess] > 0 || ArtifactManager::IsFound(masters);
    if (!hasWon || Infomation::AlterBanUpgrade != 0) return false;
    Infomation::AlterBanUpgrade = 1;
    return true;
}

// ---- A new relic ----

int AlterBook::NewRelicPrice() { return Data().goldGachaPrice; }

static void FindRelic(const Price& price) {
    const std::vector<AlterType> missing = AlterManager::notOwnAlterList();
    if (missing.empty() || !services.Grid->IsAtHome()) return;
    const AlterType found = missing[static_cast<std::size_t>(Random::Range(0, static_cast<int>(missing.size())))];
    if (Buy(price, [found] { services.Alter->GetNewAlter(found); })) services.Ui->Get<NewRelicPanel>().Tell(found);
}

void AlterBook::GetNewAlterGold() { FindRelic({.gold = NewRelicPrice()}); }
void AlterBook::RewardGetNewAlterAD() { FindRelic({}); }

void AlterBook::OpenAlterBook() { services.Ui->Get<BookPanel>().OpenAt(Book::Relics); }

static const ScriptState relicState([](nlohmann::json& state) {
    state["relics"] = {{"owned", AlterManager::owned.List().size()}, {"banned", AlterManager::banAlterList().size()}};
});
