#pragma once

#include "data/MapTypes.h"
#include "dungeon/Map.h"
#include "engine/Saved.h"
#include "framework/Managers.h"
#include "framework/MapAssetRepository.h"

class Cage;
class Character;
class MapAssetPreparation;
class Player;
struct Kind;

struct BoxRateData {
    FIELD(int, createBoxRate, 50);  // percent: a box of the room stays
    FIELD(int, uniqueBoxRate, 1);
    FIELD(int, goldBoxRate, 10);
    FIELD(int, silverBoxRate, 30);
};

// The rooms of one level of a stage. A run passes some of them.
struct MapData {
    FIELD(std::vector<std::string>, mapName, {});
    std::vector<int> mapIndex;
};

struct MapSpread {
    FIELD(std::vector<int>, mapCount, {});  // rooms to pass, for each level
};

// What tells one place from another, beside the palette of its tiles.
struct StageLook {
    FIELD(Color, stone);             // of columns; on a floor with a look of its own, the tint of all that is built
    FIELD(Color, fire);
    FIELD(float, glow, 0.34f);       // of its torches
    FIELD(Sprite, wall, nullptr);    // hangs on fronts
    FIELD(Sprite, ground, nullptr);  // lies here and there
};

struct StageData {
    FIELD(std::string, palette);
    FIELD(StageLook, look);
    FIELD(std::vector<StageLook>, floors, {});       // from B 1F on, if each has its own
    FIELD(std::vector<MapData>, mapLevelDatas, {});  // 0 to 4: floors; 5: middle bosses; 6: bosses
    FIELD(MapSpread, mapSpread, {});
    FIELD(BoxRateData, boxRateLevelData, {});
};

// How far a run has come. A camp fire keeps it.
struct Route {
    int selectedStage = 0;                              // 1 to 8: a run; 9 and up: the abyss
    bool IsInAbyss() const { return selectedStage >= 9; }
    int intersection = 0;                               // the branch taken behind stage 1; 3: from the camp into the abyss
    static constexpr int byPassage = 4;                 // in its place: the dwarf's led right into the palace
    int FirstOfBranch() const { return 2 * intersection + 2; }  // of its two stages. Behind each branch lies 8, the palace
    MapSpread curMapSpread;                             // rooms still to pass, for each level
    float specialMapRate = 10;                          // percent: grows until a door leads to a special room
    std::vector<Ref<Map>> progressMapList;              // built so far, in order of the first visit
};

ENUM(InitialMapInitializationState, NotStarted, Initializing, Ready, Failed);

// Owns the grid of the room that the hero stands in, and the route through the rooms of a stage.
class GridManager : public Singleton<GridManager>, public Route {
public:
    GridManager();
    void OnCreated() override;
    void OnDestroyed() override;

    // ---- Cells (GridManager_Grid.cpp) ----
    int GetGridIndex(Vec2 position) const;              // -1 outside
    bool IsInBounds(Vec2 position) const;
    int GetX(int index) const { return index / numOfY; }
    int GetY(int index) const { return index % numOfY; }
    Vec2 GetGridCellPosition(int index) const;
    Vec2 GetGridCellCenter(int index) const { return GetGridCellPosition(index); }
    NodeRef GetNode(int index) const;                   // all three: none outside the room
    NodeRef GetNode(Vec2 position) const { return GetNode(GetGridIndex(position)); }
    NodeRef GetNode(int x, int y) const { return GetNodeInBounds(x, y); }
    NodeRef GetNodeInBounds(int x, int y) const;
    NodeRef GetRandomSpawnNode();
    void NodeInit();                                    // the steps of a first visit, in this order
    void TileInit();
    void SetBlockList();
    void LightExits(bool isLit);              // for those who see it
    void CalculateObstacles();
    NodeRef TryClaimPlayerArrivalNode(Player& player, const NodeRef& preferred);
    static bool TryClaimPlayerArrivalNode(Player& player, const NodeRef& node, bool requireSpawnTile);
    NodeRef TryClaimNearestPlayerArrivalNode(Player& player, const NodeRef& preferred, bool requireSpawnTile);
    void PlaceCurrentPlayerAtSafeArrival(Vec2 preferred);
    const std::shared_ptr<Tile>& TileAt(const Object& object) const;  // throws outside the room

    // ---- The route (GridManager_Route.cpp) ----
    void MapIndexSetting();                             // numbers the rooms of the selected stage
    Ref<Map> GetMap(int index);                         // a room of the scene, or a template that is loaded
    const StageData& StageDataOf(int stage) const;
    const StageData& CurStageData() const { return StageDataOf(selectedStage); }
    int GetStageCount(int stage) const;
    int LastStage() const { return static_cast<int>(stageDatas.size()) - 1; }
    int GetStageCount() const { return GetStageCount(selectedStage); }
    int GetCurStageCount() const;                       // rooms still to pass
    int GetRandomMapIndex();                            // the next floor room; spends one of the stage's rooms
    int GetRandomBossMapIndex();
    int GetRandomMiddleBossMapIndex();
    int GetRandomSpecialMapIndex();
    int GetRandomAbyssSpecialMapIndex();
    int GetRandomAbyssSpecialEnemyMapIndex();
    std::optional<std::string> TryGetDynamicMapName(int index) const;
    int GetTotalFloor() const;
    int GetTotalFloorAbyss() const;
    std::vector<float> SpecialMapRate, WarningMapRate;  // percent, for each stage

    // ---- Rooms (GridManager_Rooms.cpp) ----
    bool IsInitialMapReady() const { return initialMapState == InitialMapInitializationState::Ready; }
    void Initialize(Map& map);                          // makes it current, with the hero in it
    void InitializeLobby(Map& map);                     // the same without the hero
    void InitializeCheckMap(Vec2 position);             // the room of the last camp fire
    void KeepRun() { atFire = *this; }
    int checkPointSelectedStage() const { return atFire.selectedStage; }
    void RestoreRun();                                  // the hero is back there, and what he has seen since is gone
    static bool IsBossMap(const Map* map);
    bool IsAtHome() const { return curMap && curMap->mapType == MapType::MapLobby; }
    void RestoreMapMusicVolume();
    std::optional<std::string> TryGetAddressableMapName(int index) const;
    std::shared_ptr<MapAssetPreparation> BeginPrepareMapAsset(int index) { return BeginPrepareMapAsset(index, nullptr, ""); }
    template <class T>                                  // the room must be of this kind
    std::shared_ptr<MapAssetPreparation> BeginPrepareMapAsset(int index) {
        return BeginPrepareMapAsset(index, [](Object& room) { return bool(room.Find<T>()); }, ComponentClass::of<T>->name);
    }
    bool PromotePreparedMapAsset(int index, MapLease& lease);
    Ref<Map> LoadDynamicMap(int level, int position);
    Ref<Map> LoadAddressableMap(const std::string& name, int index);
    Ref<Object> InstantiateInactiveMap(Object& original);
    void PruneUnreachableProgressMaps();
    bool RemoveProgressMap(Ref<Map> map, bool allowCurrent = false);
    void ReleaseMapStateReferences(Map& map);

    // ---- A run through the abyss goes on another day (GridManager_AbyssRun.cpp) ----
    void AbyssMiddleSave();
    void AbyssMiddleSaveLoad();
    void AbyssMiddleSaveClear();
    static std::vector<Kind> AbyssMiddleSaveHeld();     // the synergies and blessings that this hero gets back
    int AbyssMiddleSavePrice() const;                   // gold, for each of them
    bool AbyssMiddleSaveGoOn();                         // he sets out, if he can pay

    FIELD(float, gridCellSize, 1);
    FIELD(Vec2, origin, Vec2{0, 0});
    FIELD(Ref<Map>, lobbyMap, nullptr);
    FIELD(Ref<Map>, lobbyStartMap, nullptr);
    FIELD(Ref<Map>, lobbyStartTutorialMap, nullptr);
    FIELD(Ref<Map>, abyssStartMap, nullptr);
    FIELD(Ref<Map>, intersectionMap, nullptr);
    FIELD(Ref<Map>, abyssPassageA, nullptr);
    FIELD(Ref<Map>, abyssPassageB, nullptr);
    FIELD(Ref<Map>, shortcutMap, nullptr);
    FIELD(Ref<Map>, checkpointMap, nullptr);
    FIELD(Ref<Map>, abyssCheckpointMap, nullptr);
    FIELD(Ref<Map>, bossOutSideMap, nullptr);
    FIELD(Ref<Map>, enemyWaveMap, nullptr);
    FIELD(Vec2, tutorialPosition, (Vec2{4, 3}));        // where a new player first stands in the camp
    FIELD(std::vector<Ref<Map>>, specialMaps, {});
    FIELD(std::vector<Ref<Map>>, abyssSpecialMaps, {});
    FIELD(std::vector<Ref<Map>>, abyssSpecialEnemyMaps, {});

    int numOfX = 10, numOfY = 10;                       // of the current room
    FIELD(Ref<Map>, curMap, nullptr);  // a guide's scene names its own
    Ref<Map> prevMap;
    bool isBossMap = false;
    static inline Saved<int> storedStage{"SelectedStage"};  // in which the next run begins
    static inline Saved<int> AbyssMiddleSaveSelectedStage{"AbyssMiddleSaveSelectedStage"}, AbyssMiddleSaveLoadCount{"AbyssMiddleSaveLoadCount"};
    std::vector<int> containMapIndexList;               // entered since the stage began
    float specialMapRateValue = 10;                     // percent: a step of specialMapRate
    Ref<Cage> npcCage;                                  // somebody waits in it: the doors stay shut


private:
    std::shared_ptr<MapAssetPreparation> BeginPrepareMapAsset(int index, bool (*isOfKind)(Object& room), const char* kind);
    void InitializeInitialMap();
    void LeaveCurrentMap(Map& next);
    void ShowOrBuild(Map& map, bool isOnRoute);
    void ShowHero();                                    // his draw order, the camera and his pet
    void RollBox(Object& box);
    int DrawLevel();                                    // by the rooms that each still has; takes one of them

    Route atFire;
    std::vector<StageData> stageDatas;
    InitialMapInitializationState initialMapState = InitialMapInitializationState::NotStarted;
};
