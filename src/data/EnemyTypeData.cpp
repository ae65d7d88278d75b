#include "data/EnemyTypeData.h"

#include "engine/Random.h"

SpawnEnemyType PickByRate(const std::vector<EnemyTypeData>& list) {
    const float roll = Random::Range(0.0f, 100.0f);
    int sum = 0;
    for (const EnemyTypeData& entry : list)
        if (sum = std::min(sum + entry.rate, 100); roll <= static_cast<float>(sum)) return entry.enemyType;
    return list.back().enemyType;
}
