#pragma once

#include "data/MonsterTypes.h"
#include "engine/Records.h"

// A wave of the arcade. `rate` and `Shard` have an entry for each monster of the list: its weight in the draw, and the
// shards that it is worth. Wave2_3 is the third wave of the second group, Wave2_4 its elite one: bosses come, without shards.
struct ArcadeWaveData {
    FIELD(std::vector<SpawnEnemyType>, enemyTypeList, {});
    FIELD(std::vector<float>, rate, {});
    FIELD(std::vector<int>, Shard, {});
    FIELD(int, spawnMaxCount, 0);   // batches
    FIELD(float, spawnTime, 0);     // s between them
    FIELD(std::vector<SpawnEnemyBossType>, enemyBossTypeList, {});
    FIELD(int, nests, 4);           // that answer each time
};
