#include "characters/PlayerMapChange.h"

#include "characters/FollowCamera.h"
#include "characters/PlayerMove.h"
#include "combat/BuffDebuffManager.h"
#include "data/MapPolicies.h"
#include "dungeon/Door.h"
#include "dungeon/Gate.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapBossStage.h"
#include "dungeon/MapIntersection.h"
#include "dungeon/MapLobby.h"
#include "dungeon/MapSpecial.h"
#include "dungeon/RoomClass.h"
#include "dungeon/RoomExits.h"
#include "dungeon/ShortCutDoor.h"
#include "dungeon/WorldMapManager.h"
#include "engine/Store.h"
#include "flow/AbyssManager.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"
#include "meta/Infomation.h"
#include "tutorial/Tutorial4Manager.h"
#include "ui/UIManager.h"
#include "world/Pet.h"

COMPONENT(PlayerMapChange);

constexpr SpecialMap noRoom = SpecialMap::BossOutSide;  // such a door leads back into its own room
constexpr float curtainTime = 0.5f, reloadDelay = 1;  // s

PlayerMapChange::PlayerMapChange() = default;
void PlayerMapChange::OnCreated() { player = Beside<Player>(); }

// ---- The way through a door or gate. Each kind has its own conditions, but they all lead through here. ----

void PlayerMapChange::StartMapChange(Trap_Door& passage) {
    if (player->ExistHP()) Start(MapChange(&passage));
}

void PlayerMapChange::Leave(int mapIndex, int floor, std::function<bool()> pay) {
    if (mapChangeInFlight) return;
    if (way) way->ThisObject().Destroy();  // the last one led nowhere
    way = &Object::Make("Way", &services.Grid->curMap->ThisObject()).Add<Trap_Door>();
    way->connectMapIndex = mapIndex;
    way->connectMapFloor = floor;
    way->pay = std::move(pay);
    StartMapChange(*way);
}

bool PlayerMapChange::SetsOut(const Trap_Door& passage) const {
    return way.Id() == Ref(&passage).Id() || (mapChangeSourceMap && mapChangeSourceMap->mapType == MapType::MapLobby);
}

bool PlayerMapChange::TryStartRunFromLobby(bool abyss) {
    const auto camp = services.Grid->curMap.As<MapLobby>();
    if (mapChangeInFlight || !camp || services.Transitions->isTransition || services.Progression->tutorialDie != 2) return false;
    const Ref<Trap_Door> passage = abyss ? Ref<Trap_Door>(camp->abyssDoor) : Ref<Trap_Door>(camp->exitGate);
    if (!passage) return false;
    StartMapChange(*passage);
    return true;
}

Routine PlayerMapChange::MapChange(Ref<Trap_Door> passage) {
    if (!TryBeginMapChange()) co_return;
    std::exception_ptr error;
    try {
        co_await ChangeRoom(passage);
    } catch (...) {
        error = std::current_exception();
    }
    RecoverInterruptedMapChange();
    if (error) std::rethrow_exception(error);
}

Routine PlayerMapChange::ChangeRoom(Ref<Trap_Door> passage) {
    const Ref<Map> source = mapChangeSourceMap;
    if (!TryApplyPendingMapRouteMutation(*passage)) {
        AbortMapChange(false);
        co_return;
    }
    destinationMapIndex = passage->connectMapIndex;  // as the branch that was just chosen says
    destinationMapFloor = passage->connectMapFloor;
    connectedMap = passage->connectMap;
    co_await PrepareDestinationMap();
    if (!isDestinationReady || !TryReserveMapCommit(passage)) {
        AbortMapChange(false);
        co_return;
    }

    // ---- The hero leaves, and the curtain closes ----
    const auto routeRole = ResolveMapTransitionRouteRole(*passage);
    const bool isShortcut = bool(passage.As<ShortCutDoor>());
    isActualFloorProgression = IsActualFloorProgression(*passage, routeRole);
    LeaveRoom(isShortcut);
    if (!services.Arcade->PlaysWaves()) source->prevPosition = ThisObject().Position();
    co_await CoverScreen();
    ClearRoom(routeRole);

    // ---- The next room ----
    if (connectedMap) {
        if (services.Grid->curMap != connectedMap) services.Grid->Initialize(*connectedMap);
    } else if (RoomClass::Find(*services.Grid, destinationMapIndex)) {
        if (!BuildRoom(*passage)) {
            AbortMapChange(true);
            co_return;
        }
    } else if (destinationMapIndex != noRoom) {
        if (!TryHandOffMapChangeToSceneLoad()) {
            AbortMapChange(true);
            co_return;
        }
        isHandedOff = true;
        player->thisPlayerMove->Enabled(false);  // until the scene is another
        co_await Seconds(reloadDelay);
        services.Game->LoadScene("Game", true);
    }
    CommitRoom(source, *passage);
}

// Between two areas the world map shows the way.
Routine PlayerMapChange::CoverScreen() {
    const GridManager& grid = *services.Grid;
    const Map& room = *grid.curMap;
    const int stage = grid.selectedStage;
    int area = -1;
    if (room.mapIndex == NeutralMap::LobbyStart && stage > 0) {
        services.Game->checkPointMap = nullptr;
        area = stage - 1;
    } else if (destinationMapIndex == noRoom) {
        co_return;
    } else if (destinationMapIndex == NeutralMap::Intersection || destinationMapIndex == SpecialMap::BossDarkKnightGeneral ||
               room.mapType == MapType::MapIntersection ||
               ((room.mapType == MapType::MapShortcut || grid.isBossMap) && stage >= 2 && stage <= 8)) {
        area = stage;
    }
    if (area >= 0) co_await services.WorldMap->Start(services.WorldMap->ChangeArea(area));
    else co_await Seconds(curtainTime);
}

// ---- A room that is entered for the first time ----

bool PlayerMapChange::BuildRoom(Trap_Door& passage) {
    GridManager& grid = *services.Grid;
    const Ref<Map> source = grid.curMap, room = InstantiateMap();
    const bool isWaveBoss = SpecialMapClassifier::IsArcadeWaveBossMapIndex(destinationMapIndex);
    if (!room || (isWaveBoss && !room->entranceDoor)) return false;
    room->mapIndex = isWaveBoss ? source->mapIndex : passage.connectMapIndex;  // his hall belongs to the arena, and has its music
    room->floor = passage.connectMapFloor;
    if (const auto entrance = room->entranceDoor) {
        passage.connectMap = room;
        entrance->connectMap = source;
        entrance->connectMapIndex = source->mapIndex;
        entrance->connectMapFloor = source->floor;
    }
    ChangeMystic(bool(room.As<MapStage>()));
    auto enter = [&] {
        if (destinationMapIndex == NeutralMap::AbyssStart) PrepareAbyss(*room);
        grid.Initialize(*room);
        ShutBehind(*room);
        if (way == Ref(&passage)) CloseEntrance(grid, *room);  // it leads to no camp
    };
    if (passage.pay) {
        Store::Transaction entry;  // an error below takes the price back
        if (!passage.pay()) return false;
        enter();
    } else {
        enter();
    }
    return true;
}

void PlayerMapChange::PrepareAbyss(Map& room) {
    const auto& abyss = services.Abyss;
    if (abyss->AbyssClear == 0) abyss->AbyssLevel = 0;
    if (abyss->AbyssClear != 1 || services.Arcade->PlaysArcade()) return;
    ChangeMystic(false);
    if (auto mystic = room.ThisObject().Child("NPC/HardcoreMystic")) mystic->SetActive(true);
}

// Where a stage begins there is no way back.
void PlayerMapChange::ShutBehind(Map& room) {
    GridManager& grid = *services.Grid;
    const auto guide = services.Tutorial4.Get();
    if (dynamic_cast<MapBossStage*>(&room)) {
        CloseEntrance(grid, room);
        if (room.entranceDoor) room.entranceDoor->ThisObject().Destroy();
    } else if (dynamic_cast<MapIntersection*>(&room)) {
        CloseEntrance(grid, room);
        TryAskForReview();
    } else if (!dynamic_cast<MapStage*>(&room)) {
        return;  // a special room: its entrance leads back
    } else if (grid.IsInAbyss()) {
        CloseEntrance(grid, room);
        if (auto* start = dynamic_cast<MapAbyssStart*>(&room)) ShowAbyssSigns(*start);
    } else if (const int passed = grid.GetStageCount() - grid.GetCurStageCount(); passed == 1) {
        if (services.Game->mainCamera) services.Game->mainCamera->background = FollowCamera::stageColor;
        CloseEntrance(grid, room);
        if (guide && destinationMapIndex == NeutralMap::LobbyStart && guide->tutorialTextIndex() == 0) guide->Tutorial();
    } else if (passed == 2) {
        CloseEntrance(grid, room);
        if (guide) guide->Done({8});
    }
}

void PlayerMapChange::ShowAbyssSigns(MapAbyssStart& room) {
    room.ShowLevel();
    const bool isArcade = services.Arcade->PlaysArcade(), isSaved = services.Grid->AbyssMiddleSaveSelectedStage.IsStored();
    if (!room.priestMarkObject) return;
    room.priestMarkObject->SetActive(!isArcade && isSaved);
    const float place = room.priestMarkObject->LocalPosition().y;
    if (!isArcade && isSaved) Tween::LocalMoveY(*room.priestMarkObject, place + 0.1f, 0.5f).SetLoops(-1, true);
}

// ---- It stays ----

void PlayerMapChange::CommitRoom(const Ref<Map>& source, Trap_Door& passage) {
    GridManager& grid = *services.Grid;
    isDestinationInstalled = CommitInstalledDestination(source);
    CommitBoundaryState(source, passage);
    BeginActualFloorProgression();
    const bool hasLeftForCamp = destinationMapIndex == NeutralMap::Lobby;
    if (!isActualFloorProgression && !hasLeftForCamp) services.Buffs->RestorePersistentEffectsAfterMapLoad();
    if (!isHandedOff) TryShowUpcomingAreaText(passage.connectMapIndex, passage.connectMapFloor);
    if (auto pet = services.Game->CurPet()) pet->MapChange();
    if (hasLeftForCamp) {
        grid.containMapIndexList.clear();
        grid.curMapSpread = grid.CurStageData().mapSpread;
    }
    if (!isHandedOff) FinishCommittedMapChange();

    if (services.Arcade->PlaysWaves()) services.Arcade->EnterWaveRoom();
    else if (isActualFloorProgression) services.Buffs->ChangeMap();
    player->EnterRoom();
    services.Ui->FloorUISetting();
    if (isActualFloorProgression) grid.PruneUnreachableProgressMaps();
}
