#include "bosses/Mighty.h"

#include "characters/Hits.h"
#include "data/ArcadeWaveTypes.h"
#include "data/EnemyData.h"
#include "data/ItemTypes.h"
#include "data/LootData.h"
#include "data/MonsterTypes.h"
#include "dungeon/GridManager.h"
#include "engine/Saved.h"
#include "flow/ArcadeManager.h"
#include "meta/ArtifactManager.h"
#include "world/Item.h"
#include "world/ObjectPoolManager.h"

static SavedTable<ArcadeWaveBossType, bool> gavePrize{"*_AbyssFirstKill"};

static int ArtifactOf(ArcadeWaveBossType boss) {
    return boss == ArcadeWaveBossType::MightyGorgon ? 0 : boss == ArcadeWaveBossType::MightyGaurdian ? 1 : 2;
}

void DropMightyPrize(Enemy& boss) {
    const LootData* loot = boss.Data().loot;
    const auto kind = Same<ArcadeWaveBossType>(boss.enemyType);
    if (!loot || loot->items.size() < 2 || !kind) return;
    const bool isSure = !gavePrize[*kind] && ArtifactManager::Level(ArtifactOf(*kind)) >= ArtifactManager::Data().maxArtifactLevel;
    const DropItems& prize = loot->items[isSure || Chance(50) ? 1 : 0];
    if (!isSure) return boss.ItemDrop(prize.item, prize.itemMinCount, prize.itemMaxCount);
    const Ref<Item> item = services.ObjectPools->SpawnItem(boss.ThisNode->position, &services.Grid->curMap->RuntimeObjectRoot(), *Same<ItemType>(prize.item), prize.itemMinCount);
    if (item) item->once = &gavePrize[*kind];
}

void MightyFell(const Enemy& boss) {
    const auto kind = Same<ArcadeWaveBossType>(boss.enemyType);
    if (services.Arcade->PlaysWaves() && kind) services.Arcade->WaveBossFell(*kind);
}
