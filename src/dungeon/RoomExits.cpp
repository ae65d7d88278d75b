#include "dungeon/RoomExits.h"

void MarkEntrance(GridManager& grid, Trap_Door& entrance, const NodeRef& enterNode) {
    entrance.connectMapFloor = grid.GetStageCount() - grid.GetCurStageCount() - 1;
    auto& tile = enterNode ? enterNode->tile : grid.TileAt(entrance.ThisObject());
    tile->SetTrigger(TileTrigger::Door, &entrance.ThisObject());
}

void CloseEntrance(GridManager& grid, Map& room) {
    if (!room.entranceDoor) return;
    Object& door = room.entranceDoor->ThisObject();
    auto& tile = room.enterNode ? room.enterNode->tile : grid.TileAt(door);
    tile->SetTrigger(TileTrigger::Empty, nullptr);
    std::erase_if(room.DoorList, [&](auto& listed) { return listed.Id() == room.entranceDoor.Id(); });
    std::erase(room.doorList, Ref(&door));
    door.SetActive(false);
}

void EnterStage(GridManager& grid, int stage) {
    grid.selectedStage = stage;
    grid.containMapIndexList.clear();
    grid.MapIndexSetting();
    grid.curMapSpread = grid.CurStageData().mapSpread;
}
