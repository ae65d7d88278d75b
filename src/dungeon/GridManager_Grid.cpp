#include "bosses/Boss_Arc.h"
#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/ItemTypes.h"
#include "dungeon/AbyssGate.h"
#include "dungeon/Door.h"
#include "dungeon/Gate.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapBossStage.h"
#include "dungeon/ShortCutDoor.h"
#include "dungeon/Tile.h"
#include "dungeon/Torch.h"
#include "dungeon/Trap_Alter.h"
#include "dungeon/Trap_Box.h"
#include "dungeon/Trap_DropFloor.h"
#include "engine/Random.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "world/CampFire.h"

static bool Contains(const std::string& text, const char* part) { return text.find(part) != text.npos; }

// ---- Where is what ----

bool GridManager::IsInBounds(Vec2 position) const {
    Vec2 last = GetGridCellPosition(numOfX * numOfY - 1);
    return origin.x <= position.x && position.x <= last.x && origin.y <= position.y && position.y <= last.y;
}

int GridManager::GetGridIndex(Vec2 position) const {
    if (!IsInBounds(position)) return -1;
    Vec2 cell = (position - origin) / gridCellSize;
    return MyMath::RoundToInt(cell.x) * numOfY + MyMath::RoundToInt(cell.y);
}

Vec2 GridManager::GetGridCellPosition(int index) const {
    return origin + Vec2{static_cast<float>(GetX(index)), static_cast<float>(GetY(index))} * gridCellSize;
}

NodeRef GridManager::GetNode(int index) const { return index < 0 ? nullptr : GetNodeInBounds(GetX(index), GetY(index)); }
NodeRef GridManager::GetNodeInBounds(int x, int y) const { return curMap ? curMap->At(x, y) : nullptr; }

const std::shared_ptr<Tile>& GridManager::TileAt(const Object& object) const {
    NodeRef node = GetNode(object.Position());
    if (!node) throw InvalidOperationError(object.name + " stands outside the grid of " + curMap->ThisObject().name);
    return node->tile;
}

// ---- Building a room on its first visit ----

void GridManager::NodeInit() {
    curMap->nodes.clear();
    for (int x = 0; x < numOfX; ++x) {
        for (int y = 0; y < numOfY; ++y) {
            int index = x * numOfY + y;
            auto node = std::make_shared<Node>(GetGridCellPosition(index), index, x, y, curMap, std::make_shared<Tile>());
            node->tile->thisNode = node;
            curMap->nodes.push_back(node);
        }
    }
}

void GridManager::TileInit() {
    curMap->floorList.clear();
    for (const NodeRef& node : curMap->nodes) {
        const std::string& ground = curMap->tileMap->Tile(node->x, node->y).Name();
        if (Contains(ground, "Floor") || Contains(ground, "Road")) {
            node->tile->TileType = TileType::Floor;
            curMap->floorList.push_back(node);
        }
        if (Contains(ground, "Wall") || Contains(ground, "Fence")) node->tile->TileType = TileType::Wall;
    }
    auto hall = curMap.As<MapBossStage>();
    if (!hall || !hall->boss.As<Boss_Arc>()) return;
    constexpr int stage = 5;  // from this row on the floor is Arc's alone
    for (const NodeRef& node : curMap->floorList)
        if (node->y >= stage && node->tile->TileType == TileType::Floor) node->tile->TileType = TileType::Wall;
}

// The objects of a list that have this component, with a look at each.
template <class T>
static std::vector<Ref<T>> Typed(const std::vector<Ref<Object>>& objects) {
    std::vector<Ref<T>> typed;
    for (auto& object : objects)
        if (auto found = object->Find<T>()) typed.push_back(found);
    return typed;
}

static void LightExitsOf(const Map& room, bool isLit) {
    for (auto* exits : {&room.doorList, &room.gateList, &room.shortCutDoorList})
        for (auto& exit : Typed<Trap_Door>(*exits)) exit->SetBlueEye(isLit);
}

void GridManager::SetBlockList() {
    Map& map = *curMap;
    map.RebuildTaggedObjectLists();
    map.DoorList = Typed<Door>(map.doorList);
    map.GateList = Typed<Gate>(map.gateList);
    map.AbyssGateList = Typed<AbyssGate>(map.gateList);
    map.ShortCutDoorList = Typed<ShortCutDoor>(map.shortCutDoorList);
    map.AlterList = Typed<Trap_Alter>(map.alterList);
    map.CampFireList = Typed<CampFire>(map.playerSelectList);
    map.TorchList = Typed<Torch>(map.torchList);
    LightExitsOf(map, services.Buffs->Has(AlterType::BlueEye));
    CalculateObstacles();
}

void GridManager::LightExits(bool isLit) {
    for (auto& room : progressMapList)  // he may come back to them
        if (room) LightExitsOf(*room, isLit);
}

void GridManager::CalculateObstacles() {
    using enum TileTrigger;
    Map& map = *curMap;
    auto floor = [&](const std::vector<Ref<Object>>& objects, TileType type) {
        for (auto& object : objects) {
            if (!object || !object->ActiveSelf()) continue;
            auto& tile = TileAt(*object);
            tile->TileType = type;
            tile->floorObj = object;
        }
    };
    auto trigger = [&](const std::vector<Ref<Object>>& objects, TileTrigger kind) {
        for (auto& object : objects)
            if (object && object->ActiveSelf()) TileAt(*object)->SetTrigger(kind, object);
    };

    // Where two objects share a cell, the later line counts.
    floor(map.frozenList, TileType::Frozen);
    trigger(map.thornList, Thorn);
    floor(map.swampList, TileType::Swamp);
    trigger(map.obstacleList, Obstacle);
    for (auto& object : map.obstacleList)
        if (object->ActiveSelf() && (Contains(object->name, "Pot") || Contains(object->name, "Stone"))) map.destroyObstacleList.push_back(object);
    if (!map.doorList.empty() || !map.gateList.empty()) map.DoorSetting();
    trigger(map.sawRailList, SawRail);
    trigger(map.arrowTrapList, ArrowTrap);
    trigger(map.ThornStoneList, ThornStone);
    for (auto& object : map.dropFloorList)
        if (auto drop = object->Find<Trap_DropFloor>(); drop && !drop->IsDrop()) floor({object}, TileType::DropFloor);
    trigger(map.playerSelectList, PlayerSelect);
    for (auto& object : std::vector(map.boxList)) RollBox(*object);
    trigger(map.alterList, Alter);
    trigger(map.gateList, Gate);
    trigger(map.thornMonsterList, ThornMonster);
    for (auto& object : map.stageClearDoorList) TileAt(*object)->SetTrigger(StageClearDoor, object);
    trigger(map.leaderBoardList, LeaderBoard);
    trigger(map.destinyAlterList, DestinyAlter);
    for (auto& object : map.balanceAlterList) {  // three cells wide
        if (!object->ActiveSelf()) continue;
        NodeRef node = GetNode(object->Position());
        for (int dx : {0, -1, 1})
            if (NodeRef part = node ? node->GetNode(dx, 0) : nullptr) part->tile->SetTrigger(BalanceAlter, object);
    }
    trigger(map.arcadeList, Arcade);
    trigger(map.chestList, Chest);
    bool isArcade = services.Arcade->PlaysArcade();
    if (!isArcade) trigger(map.goldenGhoulStatueList, GoldenGhoulStatue);
    else for (auto& object : map.goldenGhoulStatueList) object->SetActive(false);
}

// Whether a box stands in the room, and how good it is, is decided once.
void GridManager::RollBox(Object& box) {
    if (Contains(box.name, "Mimic")) return TileAt(box)->SetTrigger(TileTrigger::Box, &box);
    if (curMap->isInit) return;
    const BoxRateData& rates = CurStageData().boxRateLevelData;
    if (Random::Range(0.0f, 100.0f) >= static_cast<float>(rates.createBoxRate)) {
        std::erase(curMap->boxList, Ref(&box));
        return box.Destroy();
    }
    TileAt(box)->SetTrigger(TileTrigger::Box, &box);
    auto spawner = box.Find<Trap_Box>();
    if (!spawner) return;
    float roll = Random::Range(0.0f, 100.0f) / services.Buffs->BoxRate;
    auto unique = static_cast<float>(rates.uniqueBoxRate), gold = unique + static_cast<float>(rates.goldBoxRate),
         silver = gold + static_cast<float>(rates.silverBoxRate);
    BoxType type = roll < unique ? BoxType::Box_Unique : roll < gold ? BoxType::Box_Gold : roll < silver ? BoxType::Box_Silver : BoxType::Box_Bronze;
    constexpr int mimics = Int(BoxType::WoodMimic) - Int(BoxType::Box_Bronze);
    spawner->boxType = services.Buffs->Has(AlterType::CursedChest) ? BoxType{Int(type) + mimics} : type;
}

// ---- Free cells ----

NodeRef GridManager::GetRandomSpawnNode() {
    NodeRef chosen;
    int count = 0;
    if (curMap)
        for (const NodeRef& node : curMap->nodes)
            if (node->tile->IsSpawnTile() && Random::Range(0, ++count) == 0) chosen = node;
    return chosen;
}

bool GridManager::TryClaimPlayerArrivalNode(Player& player, const NodeRef& node, bool requireSpawnTile) {
    if (!node || !node->tile) return false;
    Tile& tile = *node->tile;
    bool isFit = requireSpawnTile ? tile.IsSpawnTile() : tile.TileTrigger != TileTrigger::VideoTape && tile.IsEmptyTile();
    return isFit && tile.TryOccupy(player);
}

NodeRef GridManager::TryClaimNearestPlayerArrivalNode(Player& player, const NodeRef& preferred, bool requireSpawnTile) {
    int cx = preferred ? preferred->x : numOfX / 2, cy = preferred ? preferred->y : numOfY / 2;
    for (int ring = 0; ring <= numOfX + numOfY; ++ring) {
        for (int dx = -ring; dx <= ring; ++dx) {
            int dy = ring - std::abs(dx);
            for (int y : {cy + dy, cy - dy}) {
                NodeRef node = GetNodeInBounds(cx + dx, y);
                if (TryClaimPlayerArrivalNode(player, node, requireSpawnTile)) return node;
                if (dy == 0) break;
            }
        }
    }
    return nullptr;
}

NodeRef GridManager::TryClaimPlayerArrivalNode(Player& player, const NodeRef& preferred) {
    if (TryClaimPlayerArrivalNode(player, preferred, false)) return preferred;
    NodeRef node = TryClaimNearestPlayerArrivalNode(player, preferred, true);
    return node ? node : TryClaimNearestPlayerArrivalNode(player, preferred, false);
}

void GridManager::PlaceCurrentPlayerAtSafeArrival(Vec2 preferred) {
    Player& player = *services.Game->CurPlayer();
    NodeRef node = TryClaimPlayerArrivalNode(player, GetNode(preferred));
    if (!node) throw InvalidOperationError("플레이어가 입장할 수 있는 빈 타일을 찾지 못했습니다.");
    player.ThisObject().Position(node->position);
    player.ThisNode = player.PrevNode = node;
    player.ThisNodeTrigger = player.PrevNodeTrigger = node->tile->TileTrigger;
}
