#include "platform/Analytics.h"

#include <fmt/format.h>

#include "dungeon/GridManager.h"
#include "dungeon/MapBossStage.h"
#include "engine/Clock.h"
#include "engine/platform/Platform.h"
#include "framework/Logger.h"
#include "platform/ProgressionFunnel.h"

COMPONENT(Analytics);

void Analytics::TutorialStepStarted(std::string_view tutorialName, int stepIndex, std::string_view stepName) {
    AnalyticsEvent("TutorialStepStarted").With("TutorialName", tutorialName).With("StepIndex", stepIndex)
        .With("StepName", stepName, !stepName.empty()).Send();
}

void Analytics::TutorialStepCompleted(std::string_view tutorialName, int stepIndex, std::string_view stepName) {
    AnalyticsEvent("TutorialStepCompleted").With("TutorialName", tutorialName).With("StepIndex", stepIndex)
        .With("StepName", stepName, !stepName.empty()).Send();
}

void Analytics::TutorialSkipped(std::string_view tutorialName, int lastStepIndex) {
    AnalyticsEvent("TutorialSkipped").With("TutorialName", tutorialName).With("LastStepIndex", lastStepIndex).Send();
}

void Analytics::TutorialAbandoned(std::string_view tutorialName, int lastStepIndex, std::string_view reason) {
    AnalyticsEvent("TutorialAbandoned").With("TutorialName", tutorialName).With("LastStepIndex", lastStepIndex).With("Reason", reason, !reason.empty()).Send();
}

void Analytics::HeroSummoned(std::string_view summonType, std::string_view heroType, bool isNewHero) {
    AnalyticsEvent("HeroSummoned").With("SummonType", summonType).With("HeroType", heroType).With("IsNewHero", isNewHero).With("SummonSchema", 2)
        .Send(AnalyticsEvent::Always);
}

void Analytics::StageProgressReached(std::string_view stageName, int floorLevel, int totalFloor) {
    AnalyticsEvent("StageProgressReached").With("StageName", stageName).With("FloorLevel", floorLevel).With("TotalFloor", totalFloor, totalFloor >= 0).Send();
}

void Analytics::EngagementTimeTracked(double sessionTime, double totalPlayTime) {
    AnalyticsEvent("EngagementTimeTracked").With("SessionTime", sessionTime).With("TotalPlayTime", totalPlayTime, totalPlayTime >= 0).Send();
}

void Analytics::GameAbandoned(std::string_view lastStageName, int lastFloorLevel, double playTime) {
    AnalyticsEvent("GameAbandoned").With("LastStageName", lastStageName).With("LastFloorLevel", lastFloorLevel).With("PlayTime", playTime).Send();
}

void Analytics::ItemPurchased(std::string_view itemType, std::string_view itemName, int itemCount, int cost, std::string_view currencyType) {
    AnalyticsEvent("ItemPurchased").With("ItemType", itemType).With("ItemName", itemName).With("ItemCount", itemCount).With("Cost", cost)
        .With("CurrencyType", currencyType).Send();
}

void Analytics::RewardAdWatched(std::string_view adType, std::string_view rewardType) {
    AnalyticsEvent("RewardAdWatched").With("AdType", adType).With("RewardType", rewardType).Send();
}

void Analytics::EnemyKilled(std::string_view enemyType, std::string_view stageName, int floorLevel, bool isBoss) {
    AnalyticsEvent("EnemyKilled").With("EnemyType", enemyType).With("StageName", stageName).With("FloorLevel", floorLevel).With("IsBoss", isBoss).Send();
}

void Analytics::BossDefeated(std::string_view bossType, std::string_view stageName, int floorLevel) {
    AnalyticsEvent("BossDefeated").With("BossType", bossType).With("StageName", stageName).With("FloorLevel", floorLevel).Send();
}

void Analytics::PlayerDied(std::string_view stageName, int floorLevel, std::string_view cause) {
    AnalyticsEvent("PlayerDied").With("StageName", stageName).With("FloorLevel", floorLevel).With("Cause", cause, !cause.empty()).Send();
}

void Analytics::PlayerRevived(std::string_view reviveType, std::string_view stageName, int floorLevel) {
    AnalyticsEvent("PlayerRevived").With("ReviveType", reviveType).With("StageName", stageName).With("FloorLevel", floorLevel).Send();
}

void Analytics::ItemAcquired(std::string_view itemType, std::string_view itemName, int itemCount, std::string_view acquisitionMethod) {
    AnalyticsEvent("ItemAcquired").With("ItemType", itemType).With("ItemName", itemName).With("ItemCount", itemCount)
        .With("AcquisitionMethod", acquisitionMethod).Send();
}

// ---- Where the player left ----

static std::string StageCode(int stage) {
    constexpr const char* codes[] = {"T-DU", "P-DU", "P-S1", "P-S2", "P-G1", "P-G2", "P-T1", "P-T2", "P-PA", "A-A1", "A-A1", "A-A2"};
    return stage < 0 ? "" : codes[std::min<std::size_t>(static_cast<std::size_t>(stage), std::size(codes) - 1)];
}

static std::string HallCode(std::string_view hall, int stage) {
    if (hall.find("DarkKnightGeneral") != hall.npos)
        return stage == 0 ? "T-DU-10-X" : stage == 3 ? "P-S1-10-X" : stage == 5 ? "P-G1-10-X" : stage == 7 ? "P-T1-10-X" : "";
    if (hall.starts_with("Prin") && stage > 8) return "A-A1-20-X";  // in exile
    constexpr std::pair<const char*, const char*> codes[] = {
        {"FrogKing", "P-DU-10-X"}, {"GhostKing", "P-DU-10-X"}, {"SlimeKing", "P-DU-10-X"}, {"Rich", "P-DU-10-X"},
        {"Gaurdian", "P-G2-10-X"}, {"VoidKnight", "P-T2-10-X"}, {"Prince", "P-PA-10-X"}, {"Python", "A-A1-20-X"},
        {"AbyssMaster", "A-A2-10-X"}, {"AbyssEye", "A-A2-11-X"}, {"EnemyBox", "T-DU-05-X"}};
    const auto code = std::ranges::find_if(codes, [&](auto& known) { return hall.find(known.first) != hall.npos; });
    return code == std::end(codes) ? "" : code->second;
}

void Analytics::GameExit(const Ref<Map>& map) {
    if (!map || map->mapType == MapType::MapTutorial || !services.Grid || !services.Grid->curMap) return;
    const int stage = services.Grid->selectedStage, floor = services.Grid->curMap->floor;
    std::string code = fmt::format("-{:02}-X", floor), name = map->ThisObject().name;
    switch (map->mapType) {
    case MapType::MapStage: code = StageCode(stage) + code; break;
    case MapType::MapSpecial:
    case MapType::MapSpecialEnemy: code = fmt::format("{}-{:02}-T", StageCode(stage), floor); break;
    case MapType::MapIntersection: code = "PDU-11-X", name = "Intersection"; break;
    case MapType::MapBoss:
        if (auto hall = map.As<MapBossStage>()) name = hall->bossMapName;
        for (std::string_view mark : {"BossMapName_", "_Hall"})
            if (const auto at = name.find(mark); at != name.npos) name.erase(at, mark.size());
        code = HallCode(name, stage);
        break;
    default: break;
    }
    AnalyticsEvent("GameExit").With("Stage", code).With("StageName", name).Send();
}

// ---- What the funnel has recorded ----

void Analytics::OnTick() {
    const double now = Clock::RealTime();
    if (now < nextFunnelDispatch) return;
    nextFunnelDispatch = now + 1;
    ProgressionFunnel::Persist();
    FlushProgressionFunnel();
}

void Analytics::OnApplicationPause(bool isPaused) {
    ProgressionFunnel::RecordLifecycle(isPaused);
    if (isPaused) FlushProgressionFunnel();
}

void Analytics::OnApplicationQuit() {
    ProgressionFunnel::Quit();
    FlushProgressionFunnel();
}

void Analytics::FlushProgressionFunnel() {
    constexpr int most = 16;  // a long queue takes some seconds, and no frame
    constexpr double patience = 30;
    if (!ProgressionFunnel::AnalyticsReady) return;
    try {
        for (int i = 0; i < most; ++i) {
            const AnalyticsEvent* event = ProgressionFunnel::Peek();
            if (!event) return;
            if (!Platform::analytics) throw Error("there is no service");
            Platform::analytics->Record(*event);
            ProgressionFunnel::Acknowledge(event);
        }
    } catch (const std::exception& error) {
        Logger::Warning(std::string("[Analytics] Progression dispatch deferred: ") + error.what());
        nextFunnelDispatch = Clock::RealTime() + patience;
    }
}
