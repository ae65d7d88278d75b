#include "dungeon/Map.h"

#include <fmt/format.h>

#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/PlayerTypes.h"
#include "dungeon/FloorMood.h"
#include "dungeon/GridManager.h"
#include "dungeon/PaletteSwapManager.h"
#include "dungeon/Trap.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "meta/Infomation.h"
#include "world/ObjectPoolManager.h"

COMPONENT(Map);

Map::Map(MapType kind) : mapType(kind) {}

void Map::OnCreated() {
    tileMap = Beside<Tilemap>();
    if (auto cliff = ThisObject().Child("Cliff")) cliffTileMap = cliff->Find<Tilemap>();
}

bool Map::EnterFirstTime() {
    if (!entranceDoor || !std::exchange(firstEnter, false)) return false;
    prevPosition = entranceDoor->ThisObject().Position();
    enterNode = services.Grid->GetNode(prevPosition);
    services.PaletteSwap->CheckPalette(*this);
    if (!services.Arcade->PlaysWaves()) ShowStageMood(ThisObject(), services.Grid->CurStageData().look);
    return true;
}

Object& Map::RuntimeObjectRoot() {
    auto root = ThisObject().Child("Trap");
    return root ? *root : ThisObject();
}

NodeRef Map::At(int x, int y) const {
    if (nodes.empty() || x < 0 || y < 0 || x >= numOfX || y >= numOfY) return nullptr;
    return nodes[static_cast<std::size_t>(x * numOfY + y)];
}

// As in the file of a room: below ground its cliff is seen, below a hole nothing.
void Map::ShowHole(int x, int y) {
    if (!tileMap || !cliffTileMap) return;
    tileMap->SetTile(x, y, nullptr);
    if (!tileMap->Tile(x, y - 1)) cliffTileMap->SetTile(x, y - 1, nullptr);
    const std::string above = tileMap->Tile(x, y + 1).Name();
    const bool isGround = above.find("_Floor") != above.npos || above.find("_Road") != above.npos;
    if (isGround) cliffTileMap->SetTile(x, y, Sprite(fmt::format("{}_Cliff_{}", above.substr(0, above.find('_')), (x + y) % 2)));
}

bool Map::InSafeArea(float x, float y) const {
    auto current = services.Grid->curMap;
    return static_cast<float>(current->safeAreaStartX) <= x && x <= static_cast<float>(current->safeAreaEndX) &&
           static_cast<float>(current->safeAreaStartY) <= y && y <= static_cast<float>(current->safeAreaEndY);
}

bool Map::ExpectsFoes() const { return services.ObjectPools->HasPendingSummonEnemyMarkers(); }

bool Map::HasFoes() const {
    if (mapType == MapType::MapLobby) return false;  // there he only trains
    const PlayerType hero = services.Game->selectedPlayerType;
    std::size_t serving = 0;
    if (hero == PlayerType::Ghoul) serving += ghoulList.size();
    if (hero == PlayerType::BloodMage && services.Progression->playerLevel[hero] >= 3) serving += batList.size();
    if (services.Buffs->Has(AlterType::NatureLove) && !services.Arcade->PlaysWaves()) serving += plantList.size();
    return enemyList.size() > serving;
}

bool Map::PlayerInSafeArea() const {
    const NodeRef& node = services.Game->CurPlayer()->ThisNode;
    return InSafeArea(static_cast<float>(node->x), static_cast<float>(node->y));
}

// ---- Tagged objects ----

using TagList = std::vector<Ref<Object>> Map::*;
static const std::unordered_map<std::string_view, TagList> tagLists = {
    {"Box", &Map::boxList}, {"Door", &Map::doorList}, {"Gate", &Map::gateList}, {"Swamp", &Map::swampList}, {"Chest", &Map::chestList},
    {"Thorn", &Map::thornList}, {"Torch", &Map::torchList}, {"Alter", &Map::alterList}, {"Arcade", &Map::arcadeList},
    {"Frozen", &Map::frozenList}, {"SawRail", &Map::sawRailList}, {"Obstacle", &Map::obstacleList}, {"ArrowTrap", &Map::arrowTrapList},
    {"DropFloor", &Map::dropFloorList}, {"ThornStone", &Map::ThornStoneList}, {"LeaderBoard", &Map::leaderBoardList},
    {"BalanceAlter", &Map::balanceAlterList}, {"DestinyAlter", &Map::destinyAlterList}, {"PlayerSelect", &Map::playerSelectList},
    {"ShortCutDoor", &Map::shortCutDoorList}, {"ThornMonster", &Map::thornMonsterList}, {"StageClearDoor", &Map::stageClearDoorList},
    {"GoldenGhoulStatue", &Map::goldenGhoulStatueList}};

void Map::ClearTaggedObjectLists() { for (auto& [tag, list] : tagLists) (this->*list).clear(); }

void Map::RebuildTaggedObjectLists() {
    ClearTaggedObjectLists();
    auto visit = [&](auto& visit, Object& object) -> void {
        if (auto list = tagLists.find(object.tag); list != tagLists.end()) (this->*list->second).push_back(&object);
        for (Object* child : object.Children())
            if (child->ActiveSelf()) visit(visit, *child);
    };
    visit(visit, ThisObject());
}
