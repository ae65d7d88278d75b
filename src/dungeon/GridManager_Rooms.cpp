#include <fmt/format.h>

#include <deque>

#include "characters/FollowCamera.h"
#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "dungeon/AbyssGate.h"
#include "dungeon/Door.h"
#include "dungeon/Gate.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapTransition.h"
#include "dungeon/PaletteSwapManager.h"
#include "dungeon/ShortCutDoor.h"
#include "dungeon/Tile.h"
#include "engine/Records.h"
#include "engine/Scene.h"
#include "flow/GameManager.h"
#include "flow/TutorialScene.h"
#include "framework/Logger.h"
#include "framework/PelkorBootstrap.h"
#include "heroes/Player_KeyMaster.h"
#include "ui/UIManager.h"
#include "world/Item.h"
#include "world/ObjectPoolManager.h"
#include "world/Pet.h"
#include "world/SoundManager.h"

COMPONENT(GridManager);

GridManager::GridManager()
    : SpecialMapRate{30, 20, 10, 10, 10, 10, 10, 10, 10, 30, 50, 50, 50, 50, 50, 50},
      WarningMapRate{0, 0, 0, 0, 0, 0, 0, 0, 0, 30, 30, 40, 40, 40, 40, 40} {}

// ---- The first room ----

void GridManager::OnCreated() {
    Singleton::OnCreated();
    if (!IsKept()) return Enabled(false);
    for (auto& [name, record] : AllRecords<StageData>()) stageDatas.push_back(record);
    initialMapState = InitialMapInitializationState::Initializing;
    try {
        InitializeInitialMap();
        initialMapState = InitialMapInitializationState::Ready;
    } catch (...) {
        initialMapState = InitialMapInitializationState::Failed;
        throw;
    }
}

void GridManager::InitializeInitialMap() {
    if (IsTutorialScene()) {  // the room stands in the scene
        numOfX = curMap->numOfX, numOfY = curMap->numOfY;
        ShowOrBuild(*curMap, false);
    } else {
        selectedStage = std::clamp(storedStage(), 0, LastStage());
        MapIndexSetting();
        curMapSpread = CurStageData().mapSpread;
        auto camp = InstantiateInactiveMap(lobbyMap->ThisObject())->Find<Map>();
        camp->mapIndex = lobbyMap->mapIndex;
        InitializeLobby(*camp);
    }
}

void GridManager::OnDestroyed() {
    if (auto maps = IsKept() ? MapAssetBinding::Repository() : nullptr) {
        maps->ReleasePrefetched();
        maps->RetireCurrent();
    }
}

// ---- Entering a room ----

bool GridManager::IsBossMap(const Map* map) { return map && map->mapType == MapType::MapBoss; }

void GridManager::RestoreMapMusicVolume() {
    if (services.Sound->musicAudio) services.Sound->musicAudio->Volume(services.Sound->BGMVolume());
}

void GridManager::LeaveCurrentMap(Map& next) {
    RestoreMapMusicVolume();
    if (curMap) curMap->ThisObject().SetActive(false);
    if (services.Game) services.Game->bossClear = false;  // what fell there is no triumph here; the camp is built before the game's manager
    prevMap = curMap;
    curMap = &next;
    numOfX = next.numOfX, numOfY = next.numOfY;
    isBossMap = IsBossMap(&next);
}

// A room that was visited before keeps all its state.
void GridManager::ShowOrBuild(Map& map, bool isOnRoute) {
    if (!map.nodes.empty()) {
        map.ThisObject().SetActive(true);
        return services.PaletteSwap->PaintBeyond(map);  // the room before may have had other walls
    }
    if (isOnRoute) {
        progressMapList.push_back(&map);
        containMapIndexList.push_back(map.mapIndex);
    }
    NodeInit();
    map.ThisObject().SetActive(true);
    TileInit();
    SetBlockList();
    map.isInit = true;
}

void GridManager::InitializeLobby(Map& map) {
    if (curMap == Ref(&map)) return;
    LeaveCurrentMap(map);
    ShowOrBuild(map, true);
    services.Ui->StageNameSet();
}

void GridManager::Initialize(Map& map) {
    if (curMap == Ref(&map)) return;
    Player& player = *services.Game->CurPlayer();
    if (player.ThisNode) player.ThisNode->tile->Release(player);
    LeaveCurrentMap(map);  // from here on the new room stays current, also when something fails
    ShowOrBuild(map, true);
    PlaceCurrentPlayerAtSafeArrival(map.prevPosition);
    ShowHero();
    services.Ui->StageNameSet();
}

void GridManager::InitializeCheckMap(Vec2 position) {
    Ref<Map> checkPoint = services.Game->checkPointMap;
    if (!checkPoint) return;
    Player& player = *services.Game->CurPlayer();
    if (player.ThisNode) player.ThisNode->tile->Release(player);
    if (checkPoint != curMap) {
        LeaveCurrentMap(*checkPoint);
        prevMap = checkPoint;
        ShowOrBuild(*checkPoint, true);
    }
    PlaceCurrentPlayerAtSafeArrival(position);  // in any case: he may have fallen somewhere in this room
    ShowHero();
    player.EnterRoom();
    services.Ui->StageNameSet();
}

void GridManager::RestoreRun() {
    const std::vector<Ref<Map>> entered = progressMapList;
    static_cast<Route&>(*this) = atFire;
    containMapIndexList.clear();
    MapIndexSetting();  // of the stage that he is back in
    InitializeCheckMap(services.Game->checkPointPosition);
    for (auto& room : entered)
        if (std::ranges::find(progressMapList, room) == progressMapList.end()) RemoveProgressMap(room);  // its door now leads to a new one
    curMap->DoorSetting();
}

void GridManager::ShowHero() {
    Player& player = *services.Game->CurPlayer();
    player.DrawOnRow(player.ThisNode->y);
    services.FollowCamera->ThisObject().Position(services.FollowCamera->GetFollowPosition());
    if (const Ref<Pet> pet = services.Game->CurPet()) pet->StandBeside(player);
}

// ---- Templates ----

std::shared_ptr<MapAssetPreparation> GridManager::BeginPrepareMapAsset(int index, bool (*isOfKind)(Object&), const char* kind) {
    try {
        if (auto name = TryGetAddressableMapName(index)) return MapAssetBinding::BeginPrepare(*name, isOfKind, kind);
        Ref<Map> map = GetMap(index);
        bool isFit = map && (!isOfKind || isOfKind(map->ThisObject()));
        if (map && !isFit) Logger::Error(fmt::format("맵 인덱스 {}에 필요한 {} 컴포넌트가 없습니다.", index, kind), "GridManager");
        return MapAssetPreparation::Completed(isFit);
    } catch (const std::exception& error) {
        Logger::Warning(fmt::format("Map preparation failed for index {}: {}", index, error.what()), "GridManager");
        return MapAssetPreparation::Completed(false);
    }
}

bool GridManager::PromotePreparedMapAsset(int index, MapLease& lease) {
    auto name = TryGetAddressableMapName(index);
    if (!name) return true;  // it is a part of the scene
    auto promotion = MapAssetBinding::TryPromotePreparedExact(*name);
    lease = promotion.lease;
    return bool(promotion.room);
}

Ref<Map> GridManager::LoadAddressableMap(const std::string& name, int index) {
    Ref<Object> room = MapAssetBinding::TryPromotePrefetched(name);
    if (!room) room = MapAssetBinding::TryLoadCurrent(name);
    Ref<Map> map = room ? room->Find<Map>() : nullptr;
    if (map) map->mapIndex = index;
    return map;
}

Ref<Map> GridManager::LoadDynamicMap(int level, int position) {
    auto& levels = CurStageData().mapLevelDatas;
    if (level < 0 || position < 0 || static_cast<std::size_t>(level) >= levels.size()) return nullptr;
    const MapData& data = levels[static_cast<std::size_t>(level)];
    auto at = static_cast<std::size_t>(position);
    if (at >= data.mapName.size() || at >= data.mapIndex.size()) return nullptr;
    return LoadAddressableMap(data.mapName[at], data.mapIndex[at]);
}

Ref<Object> GridManager::InstantiateInactiveMap(Object& original) { return &original.CopyInactive(&ThisObject()); }

// ---- Rooms that nobody can reach any more ----

void GridManager::PruneUnreachableProgressMaps() {
    std::vector<Ref<Map>> reachable{curMap};
    if (auto checkPoint = services.Game->checkPointMap; checkPoint && checkPoint != curMap) reachable.push_back(checkPoint);
    std::deque<Ref<Map>> waiting{curMap};  // a way that only starts in the checkpoint's room does not count
    while (!waiting.empty()) {
        Ref<Map> map = waiting.front();
        waiting.pop_front();
        auto follow = [&](const auto& exits) {
            for (auto& exit : exits) {
                if (!exit || !exit->ThisObject().ActiveSelf() || !exit->connectMap) continue;
                if (std::ranges::find(reachable, exit->connectMap) != reachable.end()) continue;
                reachable.push_back(exit->connectMap);
                waiting.push_back(exit->connectMap);
            }
        };
        follow(map->DoorList);
        follow(map->GateList);
        follow(map->AbyssGateList);
        follow(map->ShortCutDoorList);
    }
    for (int i = static_cast<int>(progressMapList.size()) - 1; i >= 0; --i) {
        Ref<Map> map = progressMapList[static_cast<std::size_t>(i)];
        if (map && std::ranges::find(reachable, map) != reachable.end()) continue;
        if (map) RemoveProgressMap(map);
        else progressMapList.erase(progressMapList.begin() + i);
    }
}

bool GridManager::RemoveProgressMap(Ref<Map> map, bool allowCurrent) {
    if (!map || (map == curMap && !allowCurrent)) return false;
    std::erase(progressMapList, map);
    ReleaseMapStateReferences(*map);
    if (prevMap == map) prevMap = curMap;
    MapTransitionService::AbortPendingMapInstance(map);
    for (auto& loot : map->ThisObject().AllBelow<Item>()) services.ObjectPools->PushToPool(&loot->ThisObject());
    map->ThisObject().Destroy();
    return true;
}

void GridManager::ReleaseMapStateReferences(Map& map) {
    if (auto keyMaster = services.Game->CurPlayer().As<Player_KeyMaster>()) std::erase(keyMaster->enemyKillCheckMap, Ref(&map));
}
