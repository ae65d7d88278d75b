#include "dungeon/MapIntersection.h"

#include "data/MonsterTypes.h"
#include "dungeon/Gate.h"
#include "dungeon/RoomExits.h"
#include "dungeon/RoomTitle.h"
#include "meta/ArtifactManager.h"
#include "meta/MonsterBookManager.h"

COMPONENT(MapIntersection);

MapIntersection::MapIntersection() : Map(MapType::MapIntersection) {}

static bool IsDestinyAlterUnlocked() {
    constexpr MonsterType masters[] = {MonsterType::Prince, MonsterType::Princess};
    return ArtifactManager::IsFound(3) ||
           std::ranges::all_of(masters, [](MonsterType master) { return services.MonsterBook->monsterExperience[master] > 0; });
}

void MapIntersection::OnEnabled() {
    if (EnterFirstTime() && destinyAlter) destinyAlter->SetActive(IsDestinyAlterUnlocked());
}

void MapIntersection::DoorSetting() {
    if (entranceDoor) MarkEntrance(*services.Grid, *entranceDoor, enterNode);
    for (auto& gate : exitGate) MarkExit(*services.Grid, *gate, TileTrigger::Gate);
}

// The other gates stay in sight, but lead nowhere.
void MapIntersection::DoorRootSetting(Trap_Door& gate) {
    GridManager& grid = *services.Grid;
    const auto branch = std::ranges::find(exitGate, Ref(&gate)) - exitGate.begin();
    grid.intersection = static_cast<int>(branch);
    grid.selectedStage = grid.FirstOfBranch();
    grid.MapIndexSetting();
    grid.curMapSpread = grid.CurStageData().mapSpread;
    for (auto& other : exitGate) {
        if (other == Ref(&gate)) continue;
        std::erase_if(GateList, [&](auto& listed) { return listed.Id() == other.Id(); });
        std::erase(gateList, Ref(&other->ThisObject()));
    }
    gate.connectMapIndex = grid.GetRandomMapIndex();
    gate.connectMapFloor = grid.GetStageCount() - grid.GetCurStageCount();
}

std::string MapIntersection::StageName() { return RoomText("Intersection"); }
