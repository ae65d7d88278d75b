#pragma once

#include "dungeon/MapStage.h"
#include "engine/draw/WorldText.h"

// An altar room beside the way, where somebody whom the player has freed may wait. One of its doors leads on.
class MapSpecial : public Map {
public:
    explicit MapSpecial(MapType kind = MapType::MapSpecial);
    void OnEnabled() override;
    void DoorSetting() override;
    std::string StageName() override;
    std::string StageNameWithDungeonLevel() override;

    FIELD(Ref<Object>, monsterScholar, nullptr);
    FIELD(float, monsterScholarRate, 50);     // percent
    FIELD(Ref<Object>, darkShaman, nullptr);
    FIELD(float, darkShamanRate, 50);         // percent

protected:
    virtual bool IsVisited() const;           // people come here at all
};

class MapAbyssSpecial : public MapSpecial {
public:
    std::string StageNameWithDungeonLevel() override { return StageName(); }

protected:
    bool IsVisited() const override { return true; }
};

// A fight against time. When that is up and monsters are left, the first of the altars breaks.
class MapAbyssSpecialEnemy : public MapSpecial {
public:
    MapAbyssSpecialEnemy() : MapSpecial(MapType::MapSpecialEnemy) {}
    void OnEnabled() override;
    void OnDisabled() override;

    FIELD(float, alterBreakTime, 10);         // s; each level of the abyss adds to it

private:
    bool HasEncounterEnemies() const;         // also those that are about to come
    Routine AlterBreakCheck();
    void ShowTime(bool isShown) const;
    float alterBreakTimer = 0;                // s, left; it rests while the room isn't shown
    bool hasBegun = false, isResolved = false;
};

// Where the way into the abyss begins, with signs of how far the player came.
class MapAbyssStart : public MapStage {
public:
    FIELD(Ref<Object>, abyssLevelObject, nullptr);
    FIELD(Ref<WorldText>, abyssLevelText, nullptr);
    FIELD(Ref<Object>, priestMarkObject, nullptr);
    void ShowLevel();                         // once the abyss was cleared, it has one
};
