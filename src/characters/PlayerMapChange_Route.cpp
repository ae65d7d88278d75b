#include <fmt/format.h>

#include "characters/PlayerMapChange.h"
#include "data/MapPolicies.h"
#include "dungeon/Door.h"
#include "dungeon/Gate.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapIntersection.h"
#include "dungeon/MapLobby.h"
#include "dungeon/MapShortcut.h"
#include "dungeon/RoomClass.h"
#include "dungeon/RoomExits.h"
#include "dungeon/ShortCutDoor.h"
#include "dungeon/Tile.h"
#include "flow/GameManager.h"
#include "framework/Logger.h"

// ---- The next room is prepared: its template may still have to be read ----

Routine PlayerMapChange::PrepareDestinationMap() {
    isDestinationReady = connectedMap || destinationMapIndex == Int(SpecialMap::BossOutSide);
    if (isDestinationReady) co_return;
    const RoomClass* kind = RoomClass::Find(*services.Grid, destinationMapIndex);
    mapAssetPreparation = kind ? kind->prepare(*services.Grid, destinationMapIndex) : services.Grid->BeginPrepareMapAsset(destinationMapIndex);
    const Task<bool> completion = mapAssetPreparation->Completion;
    while (!completion.IsCompleted()) co_await NextFrame;
    if (!completion.IsFaulted() && !completion.IsCancelled()) {
        isDestinationReady = completion.Result();
        co_return;
    }
    const std::string problem = completion.IsFaulted() ? completion.FailureText() : "operation was canceled";
    Logger::Error(fmt::format("Cannot prepare map index {}: {}", destinationMapIndex, problem), "PlayerMove");
}

// ---- Some doors choose a branch. Should the change fail, all is as it was. ----

struct PlayerMapChange::PendingMapRouteMutation {
    PendingMapRouteMutation(GridManager& grid, GameManager& game, Map& source, Trap_Door& door)
        : grid(&grid), game(&game), sourceMap(&source), door(&door), selectedStage(grid.selectedStage), intersection(grid.intersection),
          mapSpread(grid.curMapSpread), floorLevel(game.floorLevel), containedMapIndices(grid.containMapIndexList),
          connectMapIndex(door.connectMapIndex), connectMapFloor(door.connectMapFloor), connectMap(door.connectMap),
          intersectionGates(source.GateList), intersectionGateObjects(source.gateList) {}

    void Restore() {
        grid->selectedStage = selectedStage;
        grid->intersection = intersection;
        grid->curMapSpread = mapSpread;
        grid->containMapIndexList = containedMapIndices;
        if (game) game->floorLevel = floorLevel;
        if (door) door->connectMapIndex = connectMapIndex, door->connectMapFloor = connectMapFloor, door->connectMap = connectMap;
        if (sourceMap) sourceMap->GateList = intersectionGates, sourceMap->gateList = intersectionGateObjects;
    }

    Ref<GridManager> grid;
    Ref<GameManager> game;
    Ref<Map> sourceMap;
    Ref<Trap_Door> door;
    int selectedStage, intersection;
    MapSpread mapSpread;
    int floorLevel;
    std::vector<int> containedMapIndices;
    int connectMapIndex, connectMapFloor;
    Ref<Map> connectMap;
    std::vector<Ref<Gate>> intersectionGates;
    std::vector<Ref<Object>> intersectionGateObjects;
};

bool PlayerMapChange::TryApplyPendingMapRouteMutation(Trap_Door& passage) {
    Map& source = *mapChangeSourceMap;
    auto* camp = dynamic_cast<MapLobby*>(&source);
    auto* intersection = dynamic_cast<MapIntersection*>(&source);
    auto* shortcut = dynamic_cast<MapShortcut*>(&source);
    const bool isWay = way == Ref(&passage);
    const bool isAbyssDoor = camp && (camp->abyssDoor == &passage || (isWay && passage.connectMapIndex == NeutralMap::AbyssStart));
    const bool isSavedRun = isWay && passage.connectMapIndex == NeutralMap::CheckpointMap;
    const int savedStage = services.Grid->AbyssMiddleSaveSelectedStage;
    if (isSavedRun && !services.Grid->AbyssMiddleSaveSelectedStage.IsStored()) return false;
    const bool isBranch = intersection && dynamic_cast<Gate*>(&passage);
    const bool isShortcut = shortcut && dynamic_cast<ShortCutDoor*>(&passage);
    if (!isAbyssDoor && !isSavedRun && !isBranch && !isShortcut) return true;

    pendingMapRouteMutation = std::make_shared<PendingMapRouteMutation>(*services.Grid, *services.Game, source, passage);
    try {
        if (isAbyssDoor) camp->AbyssDoorSetting();
        else if (isSavedRun) EnterAbyss(*services.Grid, savedStage);
        else if (isBranch) intersection->DoorRootSetting(passage);
        else shortcut->DoorRootSetting(passage);
        return true;
    } catch (const std::exception& error) {
        ResolvePendingMapRouteMutation(false);
        Logger::Error(std::string("맵 경로 설정에 실패했습니다: ") + error.what(), "PlayerMove");
        return false;
    }
}

void PlayerMapChange::ResolvePendingMapRouteMutation(bool forceRestore) {
    const auto mutation = std::exchange(pendingMapRouteMutation, nullptr);
    if (mutation && mutation->grid && (forceRestore || mutation->grid->curMap == mutation->sourceMap)) mutation->Restore();
}

// ---- What the change means for the run ----

MapTransitionRouteRole PlayerMapChange::ResolveMapTransitionRouteRole(const Trap_Door& passage) const {
    using enum MapTransitionRouteRole;
    if (passage.connectMapIndex == NeutralMap::Lobby) return Exit;
    const NodeRef node = services.Grid->GetNode(passage.ThisObject().Position());
    if (node && node->tile->TileTrigger == TileTrigger::SpecialDoor) return SideRoom;
    return passage.connectMap && passage.connectMap->isInit ? Return : Progression;
}

bool PlayerMapChange::IsActualFloorProgression(const Trap_Door& passage, MapTransitionRouteRole routeRole) const {
    const Map& source = *mapChangeSourceMap;
    auto role = [&] {
        if (SetsOut(passage)) return MapProgressionSourceRole::Lobby;
        switch (source.mapType) {
        case MapType::MapBoss: return MapProgressionSourceRole::Boss;
        case MapType::MapIntersection: return MapProgressionSourceRole::Intersection;
        case MapType::MapShortcut: return MapProgressionSourceRole::Shortcut;
        default: return MapProgressionSourceRole::Other;
        }
    };
    const int floor = passage.connectMap ? passage.connectMap->floor : passage.connectMapFloor;
    return MapTransitionClassifier::IsActualFloorProgression(role(), source.floor, floor, routeRole);
}
