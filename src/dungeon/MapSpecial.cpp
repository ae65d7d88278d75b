#include "dungeon/MapSpecial.h"

#include "dungeon/RoomExits.h"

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
