#include "dungeon/RoomExits.h"

void MarkEntrance(GridManager& grid, Trap_Door& entrance, const NodeRef& enterNode) {
    entrance.connectMapFloor = grid.GetStageCount() - grid.GetCurStageCount() - 1;
    auto& tile = enterNode ? enterNode->tile : grid.TileAt(entrance.ThisObject());
    tile->SetTrigger(TileTrigger::Door, &entrance.ThisObject());
}

void CloseEntrance(GridManager& grid, Map& room) {
    if (!room.entranceDoor) return;
    Object& door = room.entranceDoor->ThisObject();
    const NodeRef node = room.enterNode ? room.enterNode : grid.GetNode(door.Position());
    node->tile->SetTrigger(TileTrigger::Empty, nullptr);
    std::erase_if(room.DoorList, [&](auto& listed) { return listed.Id() == room.entranceDoor.Id(); });
    std::erase(room.doorList, Ref(&door));
    door.SetActive(false);
}

void EnterStage(GridManager& grid, int stage) {
    grid.selectedStage = std::min(stage, grid.LastStage());  // the last one goes on and on
    grid.containMapIndexList.clear();
    grid.MapIndexSetting();
    grid.curMapSpread = grid.CurStageData().mapSpread;
}

void EnterAbyss(GridManager& grid, int stage) {
    EnterStage(grid, std::max(stage, 9));
    grid.intersection = 3;
}
