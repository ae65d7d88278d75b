#pragma once

#include "data/ArcadeTypes.h"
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

// What a buff between waves is worth, by its grade. The numbers go into its text, too; a grade without any is never offered.
struct ArcadeWaveBuffData {
    FIELD(std::vector<int>, bronze, {});
    FIELD(std::vector<int>, silver, {});
    FIELD(std::vector<int>, master, {});
    const std::vector<int>& Of(int grade) const { return grade == 0 ? bronze : grade == 1 ? silver : master; }
};

// One that is offered or was taken.
struct ArcadeWaveBuff {
    ArcadeWaveBuffType buffType = ArcadeWaveBuffType::Total;
    int level = 0;                  // its grade: bronze, silver, master
    const std::vector<int>& Values() const { return RecordOf<ArcadeWaveBuffData>(Name(buffType)).Of(level); }
    bool operator==(const ArcadeWaveBuff&) const = default;
};
