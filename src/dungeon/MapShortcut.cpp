#include "dungeon/MapShortcut.h"

#include "dungeon/RoomExits.h"
#include "dungeon/RoomTitle.h"

COMPONENT(MapShortcut);

MapShortcut::MapShortcut() : Map(MapType::MapShortcut) {}

void MapShortcut::DoorSetting() {
    if (entranceDoor) MarkEntrance(*services.Grid, *entranceDoor, enterNode);
    for (auto& door : doors) {
        const bool isFirst = door == doors.front();
        MarkExit(*services.Grid, *door, isFirst ? TileTrigger::Door : TileTrigger::ShortCutDoor);
        door->connectMapIndex = isFirst ? Int(NeutralMap::Intersection) : Int(SpecialMap::BossDarkKnightGeneral);
        door->connectMapFloor = 10;
    }
    if (doors.size() > 4) doors[4]->connectMapFloor = 1;
}

// A branch begins with its boss room: no others are left in that stage.
void MapShortcut::DoorRootSetting(Trap_Door& door) {
    GridManager& grid = *services.Grid;
    const int place = static_cast<int>(std::ranges::find(doors, Ref(&door)) - doors.begin());
    if (place >= 1 && place <= 3) {
        grid.intersection = place - 1;
        grid.selectedStage = grid.FirstOfBranch();
        grid.MapIndexSetting();
        grid.curMapSpread = {};
    } else if (place == 4) {
        grid.intersection = grid.byPassage;
        EnterStage(grid, 8);
        door.connectMapIndex = grid.GetRandomMapIndex();
    }
}

std::string MapShortcut::StageName() { return RoomText("DwarfPassage"); }
