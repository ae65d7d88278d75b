#pragma once

#include "data/MapTypes.h"
#include "framework/Managers.h"

class Map;
class MapAbyssStart;
class MapAssetPreparation;
class Player;
class PreparedMapAssetReservation;
class Trap_Door;

// Carries the hero from room to room. Beside his PlayerMove.
class PlayerMapChange : public Component {
public:
    PlayerMapChange();
    void OnCreated() override;
    void OnDisabled() override { CancelMapChangeOnDisable(); }

    void StartMapChange(Trap_Door& passage);  // does nothing while another change runs
    // Sets out from where he stands, by no door of the room. When the price isn't paid, or the way fails, nothing has changed.
    void Leave(int mapIndex, int floor, std::function<bool()> pay = nullptr);
    bool TryStartRunFromLobby(bool abyss);
    bool IsInFlight() const { return mapChangeInFlight; }


private:
    Routine MapChange(Ref<Trap_Door> passage);
    Routine ChangeRoom(Ref<Trap_Door> passage);
    Routine CoverScreen();
    bool BuildRoom(Trap_Door& passage);
    bool SetsOut(const Trap_Door& passage) const;  // a run begins, or goes on after a rest
    void PrepareAbyss(Map& room);
    void ShutBehind(Map& room);
    void ShowAbyssSigns(MapAbyssStart& room);
    void CommitRoom(const Ref<Map>& source, Trap_Door& passage);

    // ---- Their transaction (PlayerMapChange_Transaction.cpp) ----
    bool TryBeginMapChange();
    bool TryReserveMapCommit(const Ref<Trap_Door>& passage);
    Ref<Map> InstantiateMap();
    bool CommitInstalledDestination(const Ref<Map>& source);
    void FinishCommittedMapChange();
    void CompleteMapChange();
    bool TryHandOffMapChangeToSceneLoad();
    void AbortMapChange(bool recoverCurrentMapView);
    void RecoverInterruptedMapChange();
    void CancelMapChangeOnDisable();
    void AbortPendingMapAssetInstance();
    void DisposePreparedMapAssetReservation();
    bool CancelFloorReservation();
    void RestoreFloorStart();

    // ---- The way (PlayerMapChange_Route.cpp) ----
    bool TryApplyPendingMapRouteMutation(Trap_Door& passage);
    void ResolvePendingMapRouteMutation(bool forceRestore);
    Routine PrepareDestinationMap();
    MapTransitionRouteRole ResolveMapTransitionRouteRole(const Trap_Door& passage) const;
    bool IsActualFloorProgression(const Trap_Door& passage, MapTransitionRouteRole routeRole) const;

    // ---- What changes with the room (PlayerMapChange_Boundary.cpp) ----
    void LeaveRoom(bool isShortcut);
    void ClearRoom(MapTransitionRouteRole routeRole);
    void ChangeMystic(bool mayWeaken);
    void BeginActualFloorProgression();
    void CommitBoundaryState(const Ref<Map>& source, const Trap_Door& passage);
    void ReturnToCamp();
    Routine StartRunBlessings();
    Routine GoOnThroughAbyss();

    // ---- Texts (PlayerMapChange_Texts.cpp) ----
    void TryShowUpcomingAreaText(int connectMapIndex, int connectMapFloor);
    std::string ResolveDestinationText(int connectMapIndex, int connectMapFloor) const;
    void TryAskForReview() const;

    Ref<Player> player;
    Ref<Trap_Door> way;  // of Leave

    // The change that runs
    bool mapChangeInFlight = false, floorStartBeforeMapChange = false, ownsFloorTransitionReservation = false;
    std::shared_ptr<MapAssetPreparation> mapAssetPreparation;
    std::shared_ptr<PreparedMapAssetReservation> preparedMapAssetReservation;
    struct PendingMapRouteMutation;
    std::shared_ptr<PendingMapRouteMutation> pendingMapRouteMutation;
    Ref<Map> mapChangeSourceMap, pendingMapAssetInstance;
    int destinationMapIndex = -1, destinationMapFloor = -1;  // as the passage said when it began
    Ref<Map> connectedMap;                                   // the room behind it, when that existed
    bool isDestinationReady = false, isDestinationInstalled = false, isHandedOff = false, isActualFloorProgression = false;
};
