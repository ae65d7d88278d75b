#include "bosses/Mighty.h"

#include "characters/Hits.h"
#include "data/ArcadeTypes.h"
#include "engine/Saved.h"
#include "flow/ArcadeManager.h"
#include "meta/ArtifactManager.h"

static SavedTable<ArcadeWaveBossType, bool> gavePrize{"*_AbyssFirstKill"};

static int ArtifactOf(ArcadeWaveBossType boss) {
    return boss == ArcadeWaveBossType::MightyGorgon ? 0 : boss == ArcadeWaveBossType::MightyGaurdian ? 1 : 2;
}

void DropMightyPrize(Enemy& boss) {
    const LootData* loot = boss.Data().loot;
    const auto kind = Same<ArcadeWaveBossType>(boss.enemyType);
    if (!loot || loot->items.size() < 2 || !kind) return;
    const bool isSure = !gavePrize[*kind] && ArtifactManager::Level(ArtifactOf(*kind)) >= ArtifactManager::Data().maxArtifactLevel;
    if (isSure) gavePrize[*kind] = true;
    const DropItems& prize = loot->items[isSure || Chance(50) ? 1 : 0];
    boss.ItemDrop(prize.item, prize.itemMinCount, prize.itemMaxCount);
}

void MightyFell(const Enemy& boss) {
    const auto kind = Same<ArcadeWaveBossType>(boss.enemyType);
    if (services.Arcade->PlaysWaves() && kind) services.Arcade->WaveBossFell(*kind);
}
