#pragma once

#include "dungeon/Node.h"
#include "engine/Component.h"

enum class SpawnEnemyBossType : int;
enum class SpawnEnemyType : int;

// A free cell near somebody, where another can stand: beside him, else at his corners, else two cells away. One by chance, or
// the first of those beside him (up, left, right, down).
//     if (!CallMonster(SpawnEnemyType::Ghoul, FreeCellBeside(ThisNode, 2, Pick::ByChance))) ...
enum class Pick { First, ByChance };
using IsFree = bool (Tile::*)();
NodeRef FreeCellBeside(const NodeRef& cell, int rings = 2, Pick pick = Pick::First, IsFree isFree = nullptr);  // none: nothing is free
bool CallMonster(SpawnEnemyType type, const NodeRef& cell, int waveShards = 0);  // it comes in a second; false: the cell is taken
bool CallMonster(SpawnEnemyBossType type, const NodeRef& cell, int waveShards = 0);

// Marks a cell where a monster is about to appear. Until then the cell is taken, and the room isn't won.
class SummonEnemy : public Component {
public:
    void OnEnabled() override { Start(Spawn()); }
    bool IsPendingForMap(const Ref<Map>& room) const;

    SpawnEnemyType enemyType{};
    SpawnEnemyBossType enemyBossType{};
    bool isWaveBossSpawn = false;                // that one comes
    int arcadeWaveShardCount = 0;                // it carries so many, in waves

private:
    Routine Spawn();
    void Bring(const NodeRef& cell, Object& monsters) const;
};
