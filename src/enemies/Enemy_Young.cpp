#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "enemies/SummonEnemy.h"
#include "flow/ArcadeManager.h"
#include "world/ObjectPoolManager.h"

// Baby slimes take free cells: beside their parent first, then at its corners.

bool Enemy::SpawnBaby(const NodeRef& node, const std::string& young) {
    if (node->tile->ActiveCharacter()) return false;
    Ref<Object> baby = services.ObjectPools->PopFromPoolBabySlime(young, node->position, ThisObject().Parent());
    if (!baby) return false;
    const auto enemy = baby->Find<Enemy>();
    if (!enemy || !enemy->OccupyNode(node)) {
        services.ObjectPools->PushToPool(baby);
        return false;
    }
    if (enemy->thisAnimator) enemy->thisAnimator->Play("Spawn");
    if (!services.Arcade->PlaysWaves()) services.ObjectPools->Keep(baby);
    return true;
}

int Enemy::SpawnPooledBabySlimes(int maxCount, bool allowDropFloor, const std::string& young) {
    const IsFree isFree = allowDropFloor ? &Tile::IsFloorTileEnemy : &Tile::IsSpawnTile;
    int count = 0;
    while (count < maxCount) {
        const NodeRef cell = FreeCellBeside(ThisNode, 2, Pick::ByChance, isFree);
        if (!cell || !SpawnBaby(cell, young)) break;
        ++count;
    }
    return count;
}

bool Enemy::TrySpawnDeathBabySlimesOnce(int maxCount, bool allowDropFloor, const std::string& young) {
    if (maxCount < 1 || std::exchange(hasSpawnedDeathBabySlimes, true)) return false;
    return SpawnPooledBabySlimes(maxCount, allowDropFloor, young) > 0;
}
