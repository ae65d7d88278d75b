#include "dungeon/RoomExits.h"

void MarkEntrance(GridManager& grid, Trap_Door& entrance, const NodeRef& enterNode) {
    entrance.connectMapFloor = grid.GetStageCount() - grid.GetCurStageCount() - 1;
    auto& tile = enterNode ? enterNode->tile : grid.TileAt(entrance.ThisObject());
    tile->SetTrigger(TileTrigger::Door, &entrance.ThisObject());
}

void EnterStage(GridManager& grid, int stage) {
    grid.selectedStage = stage;
    grid.containMapIndexList.clear();
    grid.MapIndexSetting();
    grid.curMapSpread = grid.CurStageData().mapSpread;
}
