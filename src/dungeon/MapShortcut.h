#pragma once

#include "dungeon/Map.h"

// The dwarf's passage: doors to stages that were reached before.
class MapShortcut : public Map {
public:
    MapShortcut();
    void OnEnabled() override { EnterFirstTime(); }
    void DoorSetting() override;
    void DoorRootSetting(Trap_Door& door);  // the hero takes this one
    std::string StageName() override;
    std::string StageNameWithDungeonLevel() override { return StageName(); }

    FIELD(std::vector<Ref<Trap_Door>>, doors, {});  // to the intersection, into the three branches, to the last stage
};
