#pragma once

#include "dungeon/Map.h"

// Behind the first stage the way parts. Each of its gates is a branch.
class MapIntersection : public Map {
public:
    MapIntersection();
    void OnEnabled() override;
    void DoorSetting() override;
    void DoorRootSetting(Trap_Door& gate);  // the hero takes this one
    std::string StageName() override;
    std::string StageNameWithDungeonLevel() override { return StageName(); }

    FIELD(std::vector<Ref<Trap_Door>>, exitGate, {});  // in the order of the branches
    FIELD(Ref<Object>, destinyAlter, nullptr);
};
