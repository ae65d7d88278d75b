#pragma once

#include "dungeon/MapTransition.h"

// How a room of one class is prepared and made.
struct RoomClass {
    const char* leads;                                  // what a way there is called for programs that play: Floor, Special, ...
    static constexpr int firstListed = Int(SpecialMap::Total);  // the index of the first special room
    static constexpr int middleBosses = 5, bosses = 6;  // their places in StageData::mapLevelDatas

    // None for an index behind which no new room lies.
    static const RoomClass* Find(const GridManager& grid, int mapIndex);

    std::shared_ptr<MapAssetPreparation> (*prepare)(GridManager& grid, int mapIndex);
    Ref<Map> (*instantiate)(Ref<GridManager> grid, int mapIndex, std::shared_ptr<PreparedMapAssetReservation> prepared);
};
