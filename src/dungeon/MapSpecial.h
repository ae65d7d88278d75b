#pragma once

#include "dungeon/MapStage.h"
#include "engine/draw/WorldText.h"

// An altar room beside the way. One of its doors leads on.
// STAND-IN: nobody waits in these rooms yet.
class MapSpecial : public Map {
public:
    MapSpecial();
    void OnCreated() override;
    void OnEnabled() override { EnterFirstTime(); }
    void DoorSetting() override;
    std::string StageName() override;
    std::string StageNameWithDungeonLevel() override;
};

class MapAbyssSpecial : public MapSpecial {
public:
    std::string StageNameWithDungeonLevel() override { return StageName(); }
};

// A fight against time.
// STAND-IN: the time does not run yet.
class MapAbyssSpecialEnemy : public MapSpecial {
public:
    void OnCreated() override;
};

// Where the way into the abyss begins, with signs of how far the player came.
class MapAbyssStart : public MapStage {
public:
    FIELD(Ref<Object>, abyssLevelObject, nullptr);
    FIELD(Ref<WorldText>, abyssLevelText, nullptr);
    FIELD(Ref<Object>, priestMarkObject, nullptr);
};
