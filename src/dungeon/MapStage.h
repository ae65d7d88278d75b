#pragma once

#include "data/EffectPolicies.h"
#include "dungeon/Map.h"

// An ordinary floor room. On its first visit it decides which of its doors stay, which one is special, and where each
// of them leads; so the run advances here.
class MapStage : public Map {
public:
    explicit MapStage(MapType kind = MapType::MapStage);
    void OnEnabled() override;
    void OnDisabled() override;
    void DoorSetting() override;
    std::string StageName() override;
    std::string StageNameWithDungeonLevel() override;

    bool fastPass = false;
    float enterTime = 0;

private:
    Routine SpawnGoldenGhoul();
    GoldenGhoulSpawnEvaluation goldenGhoul;
    RoutineHandle goldenGhoulSpawn;
};
