#pragma once

#include "dungeon/MapTransition.h"

// How a room of one class is prepared and made.
struct RoomClass {
    // None for an index behind which no new room lies.
    static const RoomClass* Find(const GridManager& grid, int mapIndex);

    std::shared_ptr<MapAssetPreparation> (*prepare)(GridManager& grid, int mapIndex);
    Ref<Map> (*instantiate)(Ref<GridManager> grid, int mapIndex, std::shared_ptr<PreparedMapAssetReservation> prepared);
};
