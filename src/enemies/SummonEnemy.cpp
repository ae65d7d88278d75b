#include "enemies/SummonEnemy.h"

#include "data/MapPolicies.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "engine/Random.h"
#include "flow/ArcadeManager.h"
#include "world/ObjectPoolManager.h"

COMPONENT(SummonEnemy);

static bool IsTakenBy(const Object& marker, const Tile& tile) { return tile.TileTrigger == TileTrigger::Obstacle && tile.triggerObj.Id() == marker.Id(); }

// A cell on which nobody else can step or appear. It becomes what it was before, however the marker ends.
class Reservation {
public:
    Reservation(const NodeRef& cell, Object& marker) : cell(cell), marker(marker), trigger(cell->tile->TileTrigger), thing(cell->tile->triggerObj) {
        cell->tile->SetTrigger(TileTrigger::Obstacle, &marker);
    }
    ~Reservation() { End(); }
    Reservation(const Reservation&) = delete;
    bool End() const {                           // false: somebody else had taken the cell
        if (!IsTakenBy(marker, *cell->tile)) return false;
        cell->tile->SetTrigger(trigger, thing);
        return true;
    }

private:
    NodeRef cell;
    Object& marker;
    TileTrigger trigger;
    Ref<Object> thing;
};

NodeRef FreeCellBeside(const NodeRef& cell, int rings, Pick pick, IsFree isFree) {
    if (!isFree) isFree = &Tile::IsSpawnTile;
    static const std::vector<std::pair<int, int>> all[] = {{{0, 1}, {-1, 0}, {1, 0}, {0, -1}},
                                                           {{1, -1}, {1, 1}, {-1, -1}, {-1, 1}},
                                                           {{1, -2}, {1, 2}, {-1, -2}, {-1, 2}, {2, -2}, {2, 2}, {-2, -2}, {-2, 2}}};
    for (int ring = 0; cell && ring < rings; ++ring) {
        std::vector<NodeRef> free;
        for (auto [dx, dy] : all[ring])
            if (NodeRef next = cell->GetNode(dx, dy); next && ((*next->tile).*isFree)()) free.push_back(next);
        if (!free.empty()) return pick == Pick::First && ring == 0 ? free.front() : Random::Of(free);
    }
    return nullptr;
}

template <class Pop>
static bool Mark(const NodeRef& cell, int waveShards, const Pop& pop) {
    const Ref<Object> monsters = cell ? cell->map->ThisObject().Child("Enemy") : nullptr;
    const Ref<SummonEnemy> marker = PartOf<SummonEnemy>(monsters ? pop(cell->position, &*monsters) : nullptr);
    if (!marker || !marker->IsPendingForMap(cell->map)) return false;
    marker->arcadeWaveShardCount = waveShards;
    return true;
}

bool CallMonster(SpawnEnemyType type, const NodeRef& cell, int waveShards) {
    return Mark(cell, waveShards, [type](Vec2 place, Object* monsters) { return services.ObjectPools->PopFromPoolSummonEnemy(type, place, monsters); });
}

bool CallMonster(SpawnEnemyBossType type, const NodeRef& cell, int waveShards) {
    return Mark(cell, waveShards, [type](Vec2 place, Object* monsters) { return services.ObjectPools->PopFromPoolSummonEnemyBoss(type, place, monsters); });
}

Routine SummonEnemy::Spawn() {
    const Ref<Map> room = ThisObject().FindAbove<Map>();
    const Ref<Object> monsters = room ? room->ThisObject().Child("Enemy") : nullptr;
    const NodeRef cell = services.Grid->GetNode(ThisObject().Position());
    if (monsters && cell && cell->tile->IsSpawnTile()) {
        const Reservation taken(cell, ThisObject());
        services.ObjectPools->PopFromPool(Particles::Summon, cell->position);
        co_await Seconds(1);
        const bool isChoosing = services.Arcade->PlaysWaves() && services.Arcade->isWaveBuffSelect;
        if (taken.End() && cell->tile->IsSpawnTile() && (isWaveBossSpawn || !isChoosing)) Bring(cell, *monsters);
    }
    co_await EndOfFrame;
    services.ObjectPools->PushToPool(&ThisObject());
}

void SummonEnemy::Bring(const NodeRef& cell, Object& monsters) const {
    auto& pools = *services.ObjectPools;
    const Ref<Object> object = isWaveBossSpawn ? pools.PopFromPoolEnemyBoss(enemyBossType, cell->position, &monsters) : pools.PopFromPool(enemyType, cell->position, &monsters);
    const Ref<Enemy> enemy = PartOf<Enemy>(object);
    if (!enemy || cell->tile->ActiveCharacter() != enemy) return pools.PushToPool(object);
    if (!isWaveBossSpawn) enemy->thisAnimator->Play("Spawn");
    if (services.Arcade->PlaysWaves()) enemy->arcadeWaveShardCount = arcadeWaveShardCount;
    else pools.Keep(object);
}

bool SummonEnemy::IsPendingForMap(const Ref<Map>& room) const {
    const NodeRef cell = services.Grid->GetNode(ThisObject().Position());
    const bool isTaken = cell && IsTakenBy(ThisObject(), *cell->tile);
    return SummonEnemyMarkerPolicy::IsPendingForMap(Enabled(), ThisObject().IsActive(), isTaken, bool(room), ThisObject().FindAbove<Map>() == room);
}
