#include <fmt/format.h>

#include "data/ArcadeData.h"
#include "data/ItemTypes.h"
#include "data/Pictures.h"
#include "data/StringManager.h"
#include "flow/ArcadeManager.h"
#include "flow/CampLook.h"
#include "meta/InventoryManager.h"
#include "ui/GainPopup.h"

constexpr int shardsOfBoss = 150, shardsOfLastBoss = 10000;

// ---- What bosses win ----

const ArcadeMode ArcadeManager::ofDungeonMaster[] = {ArcadeMode::EnemyWave, ArcadeMode::RageModePalace, ArcadeMode::ShacklesAlterPalace};
SavedTable<ArcadeMode, int> ArcadeManager::arcadeUnlock{"ArcadeUnlock_"}, ArcadeManager::arcadeClear{"ArcadeClear_"};

void ArcadeManager::Unlock(ArcadeMode mode) {
    if (arcadeUnlock[mode] == 1) return;
    arcadeUnlock[mode] = 1;
    newMode = true;
    Store::TrySave();
}

void ArcadeManager::KeepWin(ArcadeMode mode) {
    const bool isFirst = arcadeClear[mode] == 0, isPalace = DataOf(mode).room == 1;
    if (isFirst) {
        arcadeClear[mode] = 1;
        newProduct = true;
    }
    if (!isFirst || !isPalace) arcadeClearRewardCount += DataOf(mode).skinTokens;  // the palace first gives a skin alone
}

void ArcadeManager::WaveBossFell(ArcadeWaveBossType boss) {
    isBossClear = true;
    isWaveStageOnFight = false;
    waveShardCount += boss == ArcadeWaveBossType::Arc ? shardsOfLastBoss : shardsOfBoss;
    if (arcadeWaveBossClear[boss] == 1) return;
    arcadeWaveBossClear[boss] = 1;
    newProduct = true;
    Store::TrySave();
}

// ---- Told in the camp ----

// Earned looks are told again with each new one. There is room for nine; the latest stand last.
std::vector<Prize> ArcadeManager::TakeNews() {
    constexpr std::size_t room = 9;
    auto text = [](const std::string& key) { return services.Strings->GetString(key); };
    std::vector<Prize> news;
    if (newMode)
        for (ArcadeMode mode : Kinds<ArcadeMode>())
            if (arcadeUnlock[mode] == 1) news.push_back({PictureOf(mode), text(TitleOf(mode))});
    if (newProduct)
        for (const CampLook& look : CampLook::All())
            for (int skin = 1; skin < look.Count(); ++skin)
                if (look.Has(skin)) news.push_back({look.picture(skin), text(fmt::format("CampLook_{}_{}", look.name, skin))});
    if (arcadeClearRewardCount > 0) news.push_back({InventoryItemType::SkinToken, arcadeClearRewardCount});
    if (news.size() > room) news.erase(news.begin(), news.end() - room);
    if (news.empty()) return news;

    Store::Transaction told;
    newMode = newProduct = false;
    if (arcadeClearRewardCount > 0) services.Inventory->AddItem(InventoryItemType::SkinToken, arcadeClearRewardCount);
    arcadeClearRewardCount = 0;
    return news;
}

static Saved<float> bestTimes[] = {Saved<float>("ArcadeBestScoreEnemyWave"), Saved<float>("ArcadeBestScoreRagePalace"), Saved<float>("ArcadeBestScoreRageAbyss"),
                                   Saved<float>("ArcadeBestScoreRandomAlter"), Saved<float>("ArcadeBestScoreShackles")};
Saved<float>& ArcadeManager::BestTime(ArcadeMode mode) { return bestTimes[Int(mode)]; }
