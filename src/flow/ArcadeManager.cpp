#include "flow/ArcadeManager.h"

#include <fmt/format.h>

#include "data/ArcadeData.h"
#include "data/StringManager.h"
#include "engine/Records.h"
#include "flow/CampLook.h"
#include "flow/GameManager.h"
#include "framework/CodeStyleGuide.h"
#include "meta/ArcadeCoinRuntimeService.h"
#include "meta/DailyWeekRewardManager.h"
#include "meta/InventoryManager.h"
#include "platform/Manager.h"

COMPONENT(ArcadeManager);

ArcadeManager::ArcadeManager() : played(ArcadeMode::Total) {}

void ArcadeManager::OnCreated() {
    Singleton::OnCreated();
    for (const CampLook& look : CampLook::All())
        if (!look.Has(look.worn)) look.worn = 0;
}

void ArcadeManager::OnFirstFrame() {
    if (services.Inventory->Key()[Int(LockType::Royal)] > 0)  // only the dungeon master has them
        for (ArcadeMode mode : ofDungeonMaster)
            if (arcadeUnlock[mode] == 0) arcadeUnlock[mode] = 1;
    Start(KeepTime());
}

const ArcadeData& ArcadeManager::DataOf(ArcadeMode mode) { return RecordOf<ArcadeData>(Name(mode)); }
std::string ArcadeManager::TitleOf(ArcadeMode mode) { return fmt::format("ArcadeMode{}_Title", Int(mode)); }

const ArcadeData& ArcadeManager::Rules() const {
    static const ArcadeData usual;
    return PlaysArcade() ? DataOf(played) : usual;
}
bool ArcadeManager::PlaysArcade() const { return played != ArcadeMode::Total; }
bool ArcadeManager::PlaysWaves() const { return Plays(ArcadeMode::EnemyWave); }
bool ArcadeManager::PlaysRage() const { return Rules().rage; }

bool ArcadeManager::IsBanned(AlterType kind) const {
    const ArcadeData& rules = Rules();
    return std::ranges::count(rules.bannedAs == ArcadeMode::Total ? rules.banned : DataOf(rules.bannedAs).banned, kind) > 0;
}

// ---- Coins ----

// They come back with the hours, and offers with the days, of the trusted clock. What can't be stored now is in a second.
Routine ArcadeManager::KeepTime() {
    const auto keep = [this] {
        if (!services.ServerTime->IsServerTimeTrusted()) return;
        ArcadeCoinRuntimeService().SynchronizeArcadeCoinRecharge();
        ArcadeCoinDailyCheck();
    };
    for (;; co_await RealSeconds(1)) CodeStyleGuide::CodeQuality::SafeExecute(keep, "ArcadeManager", "KeepTime");
}

void ArcadeManager::ArcadeCoinDailyCheck() {
    const auto today = services.DailyWeekReward->Today();
    if (!today) return;
    for (Saved<BusinessDay>* day : {&GameManager::dailyRewardDate, &GameManager::arcadeCoinADDate})
        if ((*day)() - *today > 24 * 3600) day->Forget();  // a wrong clock was believed
    if (*today <= GameManager::arcadeCoinADDate()) return;
    Store::Transaction refill;
    GameManager::arcadeCoinADDate = *today;
    ArcadeADCount = arcadeCoinADMaxCount;
}

// One comes every full hour before all of them are there.
std::string ArcadeManager::NextCoin() {
    const auto seconds = static_cast<std::int64_t>(GameManager::arcadeCoinTime->ToUtc() - services.ServerTime->ServerTimeUtcNow());
    return seconds > 0 ? fmt::format("0:{:02}:{:02}", seconds / 60 % 60, seconds % 60) : "";
}

std::string ArcadeManager::ChargeText() {
    auto text = [](const char* key, const auto&... values) { return services.Strings->GetString(key, values...); };
    const bool isEmpty = services.Inventory->ArcadeCoin() < 1;
    const std::string next = NextCoin();
    if (!next.empty()) return (isEmpty ? text("ArcadeCoinEmpty") + "\n" : "") + text("ArcadeCoinCharge", next);
    return text(isEmpty && !services.ServerTime->IsServerTimeTrusted() ? "ArcadeCoinEmpty" : "ArcadeCoinChargeReady");
}
