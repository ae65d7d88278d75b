#pragma once

#include "dungeon/Door.h"
#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "engine/Random.h"

// What the kinds of rooms share when they decide where their exits lead.

template <class Exit>
void MarkExit(GridManager& grid, Exit& exit, TileTrigger trigger = TileTrigger::Door) {
    grid.TileAt(exit.ThisObject())->SetTrigger(trigger, &exit.ThisObject());
}

// The door through which the hero came. It leads back to where that was.
void MarkEntrance(GridManager& grid, Trap_Door& entrance, const NodeRef& enterNode);

// It is gone: from now on there is no way back.
void CloseEntrance(GridManager& grid, Map& room);

// Draws the room behind an exit, unless it has one. The floor is counted after the draw. Behind an altar room the stage can be a
// floor longer: its hall is a new one all the same.
template <class Choose>
void LinkExit(GridManager& grid, Trap_Door& exit, const Choose& choose) {
    if (exit.connectMapIndex != -1) return;
    exit.connectMapIndex = choose();
    const int rooms = grid.GetStageCount(), left = grid.GetCurStageCount();
    exit.connectMapFloor = rooms - left;
    if (rooms > 0 && left == 0 && !grid.isBossMap) exit.connectMapFloor = std::max(rooms, grid.curMap->floor + 1);
}

// Leaves one exit, chosen by chance; the others go from the room and its lists, and a wall remains.
template <class Exit>
void KeepOneExit(GridManager& grid, std::vector<Ref<Exit>>& exits, std::vector<Ref<Exit>>& ofRoom, std::vector<Ref<Object>>& objectsOfRoom) {
    while (exits.size() > 1) {
        auto i = static_cast<std::size_t>(Random::Range(0, static_cast<int>(exits.size())));
        Ref<Exit> exit = exits[i];
        exits.erase(exits.begin() + static_cast<std::ptrdiff_t>(i));
        std::erase(ofRoom, exit);
        std::erase(objectsOfRoom, Ref(&exit->ThisObject()));
        grid.TileAt(exit->ThisObject())->TileType = TileType::Wall;
        exit->ThisObject().Destroy();
    }
}

// The run goes on in another stage.
void EnterStage(GridManager& grid, int stage);
void EnterAbyss(GridManager& grid, int stage = 9);
