#pragma once

#include "data/MonsterTypes.h"
#include "engine/Component.h"

class Map;

// Marks the cell where a monster is about to appear.
// STAND-IN: has no more than others call so far.
class SummonEnemy : public Component {
public:
    bool IsPendingForMap(Ref<Map>) const { return false; }
    SpawnEnemyType enemyType = SpawnEnemyType::Ghoul;
    SpawnEnemyBossType enemyBossType = SpawnEnemyBossType::DarkNightGeneral;
    bool isWaveBossSpawn = false;
    int arcadeWaveShardCount = 0;
};
