#include "characters/PlayerMapChange.h"
#include "combat/BuffDebuffManager.h"
#include "dungeon/GridManager.h"
#include "dungeon/RoomClass.h"
#include "dungeon/Trap.h"
#include "engine/Error.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"
#include "platform/ProgressionFunnel.h"

// A room change is all or nothing. What it has claimed, it either commits or gives back:
//
//     begun      the hero: no second change starts, and play on the floor rests
//     reserved   the curtain, which closes; the template of the next room
//     installed  the new room, which the grid shows
//     committed  that room stays, and the template before it may go
//
// Each step back may be taken twice.

// ---- Forward ----

bool PlayerMapChange::TryBeginMapChange() {
    if (!services.Grid->curMap || mapChangeInFlight || services.Transitions->isTransition) return false;
    DisposePreparedMapAssetReservation();
    mapChangeSourceMap = services.Grid->curMap;
    pendingMapAssetInstance = connectedMap = nullptr;
    destinationMapIndex = destinationMapFloor = -1;
    isDestinationReady = isDestinationInstalled = isHandedOff = isActualFloorProgression = false;
    mapChangeInFlight = true;
    ProgressionFunnel::RecordCurrent("map_transition_requested");
    floorStartBeforeMapChange = services.Game->FloorStart();
    services.Game->FloorStart(false);
    return true;
}

// Nothing may have moved while the template was read.
bool PlayerMapChange::TryReserveMapCommit(const Ref<Trap_Door>& passage) {
    if (!mapChangeInFlight || !IsActiveAndEnabled() || !passage || !mapChangeSourceMap || services.Grid->curMap != mapChangeSourceMap) return false;
    if (passage->connectMapIndex != destinationMapIndex || passage->connectMapFloor != destinationMapFloor || passage->connectMap != connectedMap) return false;
    if (!services.Transitions->TryReserveFloorTransition(this)) return false;
    ownsFloorTransitionReservation = true;

    const bool isNew = !connectedMap && RoomClass::Find(*services.Grid, destinationMapIndex);
    if (isNew) preparedMapAssetReservation = MapTransitionService::TryAcquirePrepared(&*services.Grid, destinationMapIndex);
    if ((!isNew || preparedMapAssetReservation) && services.Transitions->BeginReservedFloorTransitionOut(this)) return true;
    CancelFloorReservation();
    return false;
}

Ref<Map> PlayerMapChange::InstantiateMap() {
    const auto prepared = std::exchange(preparedMapAssetReservation, nullptr);  // undone at the end of this call, unless it was used
    const RoomClass* kind = RoomClass::Find(*services.Grid, destinationMapIndex);
    return pendingMapAssetInstance = kind->instantiate(&*services.Grid, destinationMapIndex, prepared);
}

bool PlayerMapChange::CommitInstalledDestination(const Ref<Map>& source) {
    const Ref<Map> room = services.Grid->curMap;
    if (!room || room == source || !room->ThisObject().IsActive()) return false;
    MapTransitionService::CommitMapInstance(room);
    if (pendingMapAssetInstance == room) pendingMapAssetInstance = nullptr;
    return true;
}

void PlayerMapChange::FinishCommittedMapChange() {
    try {
        services.Transitions->FloorTransitionIn();
    } catch (...) {
        LogException("the arrival in a room");
    }
    CompleteMapChange();
}

void PlayerMapChange::CompleteMapChange() {
    pendingMapRouteMutation = nullptr;
    mapChangeSourceMap = pendingMapAssetInstance = nullptr;
    mapChangeInFlight = false;
    CancelFloorReservation();  // there is none any more after an arrival
    DisposePreparedMapAssetReservation();
}

bool PlayerMapChange::TryHandOffMapChangeToSceneLoad() {
    if (!ownsFloorTransitionReservation || !services.Transitions->HandOffFloorTransitionToSceneLoad(this)) return false;
    ownsFloorTransitionReservation = false;
    CompleteMapChange();
    return true;
}

// ---- Back ----

void PlayerMapChange::DisposePreparedMapAssetReservation() {
    if (auto preparation = std::exchange(mapAssetPreparation, nullptr)) preparation->Dispose();
    if (auto reservation = std::exchange(preparedMapAssetReservation, nullptr)) reservation->Dispose();
}

void PlayerMapChange::AbortPendingMapAssetInstance() {
    const Ref<Map> room = std::exchange(pendingMapAssetInstance, nullptr);
    if (!room) return;
    MapTransitionService::AbortPendingMapInstance(room);
    GridManager& grid = *services.Grid;
    if (grid.curMap == room && mapChangeSourceMap) grid.Initialize(*mapChangeSourceMap);
    if (grid.curMap != room) grid.RemoveProgressMap(room, true);
    else room->ThisObject().Destroy();
}

bool PlayerMapChange::CancelFloorReservation() {
    return std::exchange(ownsFloorTransitionReservation, false) && services.Transitions->CancelFloorTransitionReservation(this);
}

void PlayerMapChange::RestoreFloorStart() {
    const bool isCovered = services.Transitions->isTransition;
    if (!isCovered) services.Game->FloorStart(floorStartBeforeMapChange);
}

void PlayerMapChange::AbortMapChange(bool recoverCurrentMapView) {
    ProgressionFunnel::RecordCurrent("map_transition_failed", std::to_string(destinationMapIndex));
    ResolvePendingMapRouteMutation(false);
    AbortPendingMapAssetInstance();
    DisposePreparedMapAssetReservation();
    const bool isViewRestored = CancelFloorReservation();
    mapChangeSourceMap = nullptr;
    mapChangeInFlight = false;
    services.Buffs->Follow();  // what belongs to a room had ended with it
    if (recoverCurrentMapView && !isViewRestored) MapTransitionService::RecoverCurrentMapView(destinationMapIndex, services.Transitions.Get(), services.Game.Get());
    else RestoreFloorStart();
}

// The last step of every room change, however that ended. Most leave nothing to do here.
void PlayerMapChange::RecoverInterruptedMapChange() {
    if (!mapChangeInFlight) return;
    try {
        if (isDestinationInstalled) return FinishCommittedMapChange();
        ProgressionFunnel::RecordCurrent("map_transition_interrupted", std::to_string(destinationMapIndex));
        ResolvePendingMapRouteMutation(true);
        GridManager& grid = *services.Grid;
        const Ref<Map> source = mapChangeSourceMap, current = grid.curMap;
        if (pendingMapAssetInstance) {
            AbortPendingMapAssetInstance();
        } else if (current && current != source) {
            MapTransitionService::AbortPendingMapInstance(current);
            if (source) grid.Initialize(*source);
            if (source && !connectedMap) grid.RemoveProgressMap(current);  // this change has built it
        }
        if (grid.curMap == source) AbortMapChange(true);
        else FinishCommittedMapChange();  // the hero is somewhere else by now, and stays there
    } catch (...) {
        LogException("the recovery of a room change");
        ResolvePendingMapRouteMutation(false);
        CompleteMapChange();
        services.Game->FloorStart(true);
    }
}

// Stopping the routine skips its last step, so this one undoes all.
void PlayerMapChange::CancelMapChangeOnDisable() {
    const bool wasInFlight = mapChangeInFlight;
    if (wasInFlight) Stop(NAME(MapChange));
    ResolvePendingMapRouteMutation(false);
    AbortPendingMapAssetInstance();
    DisposePreparedMapAssetReservation();
    CancelFloorReservation();
    mapChangeSourceMap = nullptr;
    mapChangeInFlight = false;
    if (wasInFlight) RestoreFloorStart();
}
