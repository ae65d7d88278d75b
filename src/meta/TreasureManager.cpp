#include "meta/TreasureManager.h"

#include <nlohmann/json.hpp>

#include "characters/Player.h"
#include "characters/Vigour.h"
#include "dungeon/GridManager.h"
#include "engine/Script.h"
#include "flow/GameManager.h"
#include "framework/Logger.h"
#include "meta/AchieveManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "platform/Analytics.h"
#include "platform/Manager.h"
#include "world/Chest.h"

COMPONENT(TreasureManager);

constexpr double buffTime = 30 * 60;  // s
constexpr double tolerance = 60;      // s, by which the trusted time may have been corrected since

// ---- Its level ----

const ChestData& TreasureManager::DataOf(int level) { return AllRecords<ChestData>().at(static_cast<std::size_t>(level)).record; }

int TreasureManager::ChestExperience() {
    const int least = DataOf(std::clamp(storedLevel(), 0, maxLevel)).experience;  // an old save may know the level alone
    return std::clamp(experience(), least, DataOf(maxLevel).experience);
}

int TreasureManager::ChestLevel() {
    int level = maxLevel;
    while (ChestExperience() < DataOf(level).experience) --level;
    return level;
}

// ---- Its gifts ----

RewardOfferType TreasureManager::OfferOf(ChestGift gift) {
    using enum RewardOfferType;
    return std::array{PurchaseGold, PurchaseCandle, PurchaseBuff}.at(static_cast<std::size_t>(gift));
}

bool TreasureManager::Take(ChestGift gift, const std::function<void()>& again) {
    const RewardOfferType offer = OfferOf(gift);
    return IsUnlocked(gift) && !services.RewardOffers->Problem(offer) && services.RewardOffers->ShowReward(offer, again);
}

void TreasureManager::GrantTreasureBuff() { TreasureBuffTime = services.ServerTime->ServerTimeUtcNow() + buffTime; }

void TreasureManager::AddTreasureChestExperience() {
    experience = std::min(ChestExperience() + 1, DataOf(maxLevel).experience);
    storedLevel = ChestLevel();   // the cloud asks for it
}

// ---- Half an hour of more health ----

Routine TreasureManager::WatchBuff() {
    for (;; co_await Seconds(0.25)) {
        DateTime now;
        const auto hero = services.Game->CurPlayer();
        if (!services.ServerTime->TryGetTrustedUtcTime(now) || !services.Game->FloorStart() || !hero || !hero->ExistHP()) continue;
        const DateTime end = TreasureBuffTime().ToUtc();
        const bool isValid = IsUnlocked(ChestGift::Buff) && end <= now + (buffTime + tolerance);
        if (end > now && !isValid) {
            Logger::Warning("[TreasureManager] Discarded invalid treasure buff time (" + end.Text() + ").");
            TreasureBuffTime = now;
        }
        if (const bool isDue = isValid && end > now; isDue != buffOn) isDue ? BuffOn() : BuffOff();
    }
}

int TreasureManager::MinutesLeft() const {
    return static_cast<int>(std::max(0.0, TreasureBuffTime().ToUtc() - services.ServerTime->ServerTimeUtcNow()) / 60);
}

void TreasureManager::BuffOn() {
    const ChestData& data = DataOf(ChestLevel());
    Player& hero = *services.Game->CurPlayer();
    const Vigour gain = VigourOf(hero, data.hp, data.shield);
    buffOn = true;
    PlusHP = gain.hp, PlusShield = gain.shield, PlusShieldRate = data.shieldRate;
    Strengthen(hero, gain);
}

// In the dungeon he keeps what he can hold, at home he gives it back.
void TreasureManager::BuffOff() {
    if (!std::exchange(buffOn, false)) return;
    const Vigour loss{std::exchange(PlusHP, 0), std::exchange(PlusShield, 0)};
    PlusShieldRate = 0;
    Player& hero = *services.Game->CurPlayer();
    if (services.Grid->IsAtHome()) {
        if (!hero.FightsOnShield()) hero.SetHP(std::max(hero.HP() - loss.hp, 1));
        hero.SetShield(std::max(hero.Shield() - loss.shield, hero.FightsOnShield() ? 1 : 0));
    }
    if (hero.HP() > hero.GetMaxHP()) hero.SetHP(hero.GetMaxHP());
    hero.HPChange();
}

static const ScriptState chestState([](nlohmann::json& state) {
    if (services.Treasures) state["chest"] = {{"level", TreasureManager::ChestLevel()}, {"experience", TreasureManager::ChestExperience()}};
});
