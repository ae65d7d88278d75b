#include "bosses/Boss.h"
#include "dungeon/FloorTraps.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "enemies/EnemyMove.h"
#include "engine/Clock.h"
#include "engine/Random.h"
#include "flow/ArcadeManager.h"
#include "world/ObjectPoolManager.h"

// The frog king. Two hops, then a bite; and while he hunts, more and more of the floor turns into swamp.
class Boss_Frog : public Boss {
public:
    Boss_Frog() { frogCount = 2, blowShape = BlowShape::Far; }
    void OnEnabled() override;
    void OnDisabled() override;
    void HPDecrease() override;
    bool Chase() override;

    FIELD(float, summonTime, 1.5f);            // s of a hunt, for each swamp

private:
    void SummonSwamp();
    void EraseSwamp();
    float summonTimer = 0;
    std::vector<NodeRef> swampNodeList;        // in the waves, whose hall serves again, they go with him
};
COMPONENT(Boss_Frog);

void Boss_Frog::OnEnabled() {
    if (!IsResumingFromMapSuspension()) summonTimer = 0;
    Boss::OnEnabled();
}

void Boss_Frog::OnDisabled() {
    if (!IsMapHierarchySuspending()) EraseSwamp();
    Boss::OnDisabled();
}

void Boss_Frog::HPDecrease() {
    Boss::HPDecrease();
    const auto isKing = [](const Ref<Enemy>& other) { return other && other->enemyType == MonsterType::FrogKing; };
    if (services.Arcade->PlaysWaves() && std::ranges::none_of(services.Grid->curMap->enemyList, isKing)) EraseSwamp();
}

bool Boss_Frog::Chase() {
    summonTimer += static_cast<float>(Clock::delta);
    if (summonTimer < summonTime || !thisEnemyMove->Moveable) return false;
    summonTimer -= summonTime;
    SummonSwamp();
    return false;
}

void Boss_Frog::SummonSwamp() {
    std::vector<NodeRef> cells = services.Grid->curMap->floorList;
    std::erase_if(cells, [](const NodeRef& cell) { return !cell->tile->IsSpawnSwamp(); });
    if (cells.empty()) return;
    const NodeRef cell = Random::Of(cells);
    if (Flood(cell) && services.Arcade->PlaysWaves()) swampNodeList.push_back(cell);
}

void Boss_Frog::EraseSwamp() {
    for (const NodeRef& cell : std::exchange(swampNodeList, {}))
        if (const Ref<Object> swamp = cell->tile->floorObj) services.ObjectPools->PushToPool(swamp);
}
