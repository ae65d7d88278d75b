#include "dungeon/MapSpecial.h"

#include "dungeon/RoomExits.h"
#include "dungeon/RoomTitle.h"
#include "flow/AbyssManager.h"
#include "flow/ArcadeManager.h"
#include "flow/DungeonMasterManager.h"

COMPONENT(MapSpecial);
COMPONENT(MapAbyssSpecial);
COMPONENT(MapAbyssSpecialEnemy);
COMPONENT(MapAbyssStart);

MapSpecial::MapSpecial() = default;

void MapSpecial::OnCreated() {
    Map::OnCreated();
    mapType = MapType::MapSpecial;
}

void MapAbyssSpecialEnemy::OnCreated() {
    Map::OnCreated();
    mapType = MapType::MapSpecialEnemy;
}

std::string MapSpecial::StageName() { return RoomTitle(RoomText("AlterRoom")); }

std::string MapSpecial::StageNameWithDungeonLevel() {
    const int stage = services.Grid->selectedStage;
    const bool isArcade = services.Arcade->IsArcadeMode;
    if (stage < 1 || (stage >= 9 && isArcade)) return StageName();
    if (stage >= 9) return RoomTitle(FloorLine(), services.Abyss->AbyssLevel);
    return RoomTitle(RoomText("AlterRoom"), services.DungeonMaster->DungeonLevel);
}

void MapSpecial::DoorSetting() {
    GridManager& grid = *services.Grid;
    auto doors = DoorList;
    if (entranceDoor) {  // it stays, and leads back
        MarkEntrance(grid, *entranceDoor, enterNode);
        std::erase_if(doors, [&](auto& door) { return door.Id() == entranceDoor.Id(); });
    }
    KeepOneExit(grid, doors, DoorList, doorList);
    if (doors.empty()) return;
    MarkExit(grid, *doors[0]);
    LinkExit(grid, *doors[0], [&] { return grid.GetRandomMapIndex(); });
}
