#pragma once

#include "data/MonsterTypes.h"
#include "dungeon/Node.h"
#include "engine/Component.h"

// Marks a cell where a monster is about to appear. Until then the cell is taken, and the room isn't won.
class SummonEnemy : public Component {
public:
    void OnEnabled() override { Start(Spawn()); }
    bool IsPendingForMap(const Ref<Map>& room) const;

    SpawnEnemyType enemyType = SpawnEnemyType::Ghoul;
    SpawnEnemyBossType enemyBossType = SpawnEnemyBossType::DarkNightGeneral;
    bool isWaveBossSpawn = false;                // that one comes
    int arcadeWaveShardCount = 0;                // it carries so many, in waves

private:
    Routine Spawn();
    void Bring(const NodeRef& cell, Object& monsters) const;
};
