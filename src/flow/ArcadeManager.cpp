#include "flow/ArcadeManager.h"

#include "engine/Records.h"
#include "flow/TransitionManager.h"

COMPONENT(ArcadeManager);

constexpr int shardsOfBoss = 150, shardsOfLastBoss = 10000;

const ArcadeData& ArcadeManager::DataOf(ArcadeMode mode) { return RecordOf<ArcadeData>(Name(mode)); }

bool ArcadeManager::IsBanned(AlterType kind) const {
    if (!PlaysArcade()) return false;
    const ArcadeMode mode = PlaysRage() ? ArcadeMode::RageModePalace : played;  // both rages share their bans
    return std::ranges::count(DataOf(mode).banned, kind) > 0;
}

// ---- What bosses win ----

void ArcadeManager::Unlock(ArcadeMode mode) {
    if (arcadeUnlock[mode] == 1) return;
    Store::Transaction won;
    arcadeUnlock[mode] = 1;
    newMode = true;
}

void ArcadeManager::Cleared(ArcadeMode mode) {
    {
        Store::Transaction won;
        const bool isFirst = arcadeClear[mode] == 0, isPalace = mode != ArcadeMode::EnemyWave && mode != ArcadeMode::RageModeAbyss;
        if (isFirst) {
            arcadeClear[mode] = 1;
            newProduct = true;
        }
        if (!isFirst || !isPalace) arcadeClearRewardCount = DataOf(mode).skinTokens;  // the palace first gives a skin alone
    }
    services.Transitions->ArcadeClear();
}

void ArcadeManager::WaveBossFell(ArcadeWaveBossType boss) {
    isBossClear = true;
    isWaveStageOnFight = false;
    waveShardCount += boss == ArcadeWaveBossType::Arc ? shardsOfLastBoss : shardsOfBoss;
    if (arcadeWaveBossClear[boss] == 1) return;
    Store::Transaction won;
    arcadeWaveBossClear[boss] = 1;
    newProduct = true;
}
