#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "engine/Random.h"
#include "world/ObjectPoolManager.h"

// Baby slimes take free cells: beside their parent first, then at its corners.

bool Enemy::SpawnBaby(const NodeRef& node, const std::string& young) {
    if (node->tile->ActiveCharacter()) return false;
    Ref<Object> baby = services.ObjectPools->PopFromPoolBabySlime(young, node->position, ThisObject().Parent());
    if (!baby) return false;
    if (auto enemy = baby->Find<Enemy>(); enemy && enemy->OccupyNode(node)) return true;
    services.ObjectPools->PushToPool(baby);
    return false;
}

int Enemy::SpawnPooledBabySlimes(int maxCount, bool allowDropFloor, const std::string& young) {
    constexpr std::array<std::pair<int, int>, 4> rings[] = {{{{0, 1}, {0, -1}, {-1, 0}, {1, 0}}}, {{{1, -1}, {1, 1}, {-1, -1}, {-1, 1}}}};
    int count = 0;
    for (auto& ring : rings) {
        std::vector<NodeRef> free;
        for (auto [dx, dy] : ring)
            if (NodeRef node = ThisNode ? ThisNode->GetNode(dx, dy) : nullptr; node && (allowDropFloor ? node->tile->IsFloorTileEnemy() : node->tile->IsSpawnTile()))
                free.push_back(node);
        while (count < maxCount && !free.empty()) {
            auto chosen = free.begin() + Random::Range(0, static_cast<int>(free.size()));
            count += SpawnBaby(*chosen, young);
            free.erase(chosen);
        }
    }
    return count;
}

bool Enemy::TrySpawnDeathBabySlimesOnce(int maxCount, bool allowDropFloor, const std::string& young) {
    if (maxCount < 1 || std::exchange(hasSpawnedDeathBabySlimes, true)) return false;
    return SpawnPooledBabySlimes(maxCount, allowDropFloor, young) > 0;
}
