#pragma once

#include "data/MonsterTypes.h"
#include "engine/Records.h"

// One level of the wave mode. `rate` and `Shard` have an entry for each monster of the list: its weight in the draw,
// and the wave shards that it is worth. The records stand in order: three of these, then one with bosses, and so on.
struct ArcadeWaveData {
    FIELD(std::vector<SpawnEnemyType>, enemyTypeList, {});
    FIELD(std::vector<float>, rate, {});
    FIELD(std::vector<int>, Shard, {});
    FIELD(int, spawnMaxCount, 0);
    FIELD(float, spawnTime, 0);  // s
};

struct ArcadeBossWaveData {
    FIELD(std::vector<SpawnEnemyBossType>, enemyBossTypeList, {});
    FIELD(std::vector<float>, rate, {});
    FIELD(std::vector<int>, Shard, {});
    FIELD(int, spawnMaxCount, 0);
    FIELD(float, spawnTime, 0);  // s
};

// What the buffs between waves give, by tier.
struct ArcadeWaveBuffData {
    FIELD(float, stoneStatRateMaster, 0.2f);
    FIELD(int, attackValueBronze, 5);
    FIELD(int, attackValueSilver, 7);
    FIELD(int, attackValueMaster, 9);
    FIELD(int, hpValueBronze, 2);
    FIELD(int, hpValueSilver, 3);
    FIELD(int, hpValueMaster, 5);
    FIELD(int, shardValueBronze, 100);
    FIELD(int, shardValueSilver, 150);
    FIELD(int, shardValueMaster, 200);
    FIELD(float, shardDropRateBronze, 5);  // %
    FIELD(float, shardDropRateSliver, 10);
    FIELD(float, shardDropRateMaster, 20);
    FIELD(int, shardChangeValueMaster, 50);
    FIELD(int, normalDamageValueBronze, 5);
    FIELD(int, normalDamageValueSilver, 7);
    FIELD(int, normalDamageValueMaster, 9);
    FIELD(int, bossDamageValueBronze, 5);
    FIELD(int, bossDamageValueSilver, 7);
    FIELD(int, bossDamageValueMaster, 9);
    FIELD(float, speedUpBronze, 0.1f);
    FIELD(float, speedUpSilver, 0.15f);
    FIELD(float, speedUpMaster, 0.25f);
};
