#include "dungeon/MapBossStage.h"

#include <algorithm>

#include "dungeon/AbyssGate.h"
#include "dungeon/Gate.h"
#include "dungeon/RoomExits.h"
#include "dungeon/RoomTitle.h"
#include "flow/ArcadeManager.h"
#include "ui/UIManager.h"

COMPONENT(MapBossStage);

MapBossStage::MapBossStage() : Map(MapType::MapBoss) {}

void MapBossStage::OnEnabled() {
    if (EnterFirstTime()) {
        const std::string& name = ThisObject().name;  // "BossMap_DarkKnightGeneral"
        auto start = name.find('_');
        bossName = start == name.npos ? name : name.substr(start + 1, name.find('_', start + 1) - start - 1);
        stageName = services.Ui->GetStageText() + "\n<size=150%>" + RoomText(bossName) + "</size>";
    }
}

std::string MapBossStage::StageName() { return RoomText(bossMapName); }

bool MapBossStage::IsBossThere() const {
    return IsBossAwaited() || std::ranges::any_of(enemyList, [](auto& foe) { return foe && foe->isBoss; });
}

std::string MapBossStage::StageNameWithDungeonLevel() {
    const std::string title = StageName();  // "Gorgon\n<size=70%>Look away!</size>"
    const auto advice = title.find('>'), end = title.rfind("</");
    return IsBossThere() && advice < end ? title.substr(advice + 1, end - advice - 1) : title.substr(0, title.find('\n'));
}

void MapBossStage::DoorSetting() {
    GridManager& grid = *services.Grid;
    auto doors = DoorList;
    if (entranceDoor) {
        MarkEntrance(grid, *entranceDoor, enterNode);
        std::erase_if(doors, [&](auto& door) { return door.Id() == entranceDoor.Id(); });
    }
    int stage = grid.selectedStage;
    bool isStageOver = grid.GetCurStageCount() == 0;
    if (isStageOver) {
        if (stage == 8) return;
        if (stage >= 14) {
            if (!AbyssGateList.empty()) AbyssGateList[0]->IsLock = true;
            return;
        }
        if (stage >= 2 && !isInit) EnterStage(grid, stage == 3 || stage == 5 || stage == 7 ? 8 : stage + 1);
    }

    if (!isInit) leadsHome = isStageOver && stage == 0;  // back at the fire, he may have been in all of the stage's rooms
    KeepOneExit(grid, doors, DoorList, doorList);
    Trap_Door* exit = nullptr;
    if (!doors.empty()) {
        exit = &*doors[0];
        MarkExit(grid, *exit, leadsHome ? TileTrigger::StageClearDoor : TileTrigger::Door);
    } else if (!GateList.empty()) {
        exit = &*GateList[0];
        MarkExit(grid, *exit, TileTrigger::Gate);
    } else if (!AbyssGateList.empty()) {
        AbyssGateList[0]->IsLock = false;
        exit = &*AbyssGateList[0];
        MarkExit(grid, *exit, TileTrigger::Gate);
    }
    if (!exit) return;
    if (services.Arcade->PlaysWaves()) {  // behind a won boss lies the arena again
        exit->connectMap = entranceDoor->connectMap;
        exit->connectMapIndex = mapIndex;
        return;
    }
    LinkExit(grid, *exit, [&] {
        if (isStageOver && stage == 0) return Int(NeutralMap::Lobby);
        if (isStageOver && stage == 1) return Int(NeutralMap::Intersection);
        if (isStageOver && stage == 12) return Int(NeutralMap::AbyssPassageA);
        return grid.GetRandomMapIndex();
    });
}
