#pragma once

#include "data/MonsterTypes.h"
#include "engine/Records.h"

// One of several monsters that can come.
struct EnemyTypeData {
    FIELD(SpawnEnemyType, enemyType, SpawnEnemyType::Ghoul);
    FIELD(int, rate, 100);   // percent; the last one gets what is left
};
SpawnEnemyType PickByRate(const std::vector<EnemyTypeData>& list);  // of one that isn't empty
