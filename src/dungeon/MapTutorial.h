#pragma once

#include "dungeon/Map.h"

// The corridor where a new player takes his first steps. Its door leads out of the scene.
class MapTutorial : public Map {
public:
    MapTutorial() : Map(MapType::MapTutorial) {}
    void OnFirstFrame() override;
    void DoorSetting() override;
    std::string StageName() override;
    std::string StageNameWithDungeonLevel() override { return StageName(); }

    void PutOutTorches();
    Routine LightTorches();   // pair after pair, from the hero up to the door
};
