#pragma once

#include "dungeon/Map.h"
#include "enemies/Enemy.h"
#include "world/Cage.h"

// Ends a stage: reached behind the stage's last room, it moves the run on.
class MapBossStage : public Map {
public:
    MapBossStage();
    void OnEnabled() override;
    void DoorSetting() override;
    std::string StageName() override;
    bool ExpectsFoes() const override { return Map::ExpectsFoes() || IsBossAwaited(); }
    std::string StageNameWithDungeonLevel() override;  // his bar tells who he is, so this one what to do
    bool IsBossThere() const;                          // or he comes yet; his guards may outlive him, and so may whom he has called

    FIELD(Ref<Cage>, npcCage, nullptr);
    FIELD(Ref<Cage>, petBox, nullptr);
    FIELD(Ref<Enemy>, boss, nullptr);
    FIELD(std::string, bossMapName, "BossMapName_");  // the text of its title
    std::string bossName, stageName;
    bool leadsHome = false;                           // the first stage's: who has won it goes back to the camp

private:
    bool IsBossAwaited() const { return boss && boss->IsActiveAndEnabled() && boss->IsAwaited(); }
};
