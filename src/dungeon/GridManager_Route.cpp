#include <fmt/format.h>

#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/ArcadeData.h"
#include "data/NPCTypes.h"
#include "dungeon/GridManager.h"
#include "dungeon/RoomClass.h"
#include "engine/Random.h"
#include "engine/Records.h"
#include "flow/AbyssManager.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "framework/Logger.h"
#include "meta/Infomation.h"

// A room is named by its index:
//
//   0 to 14   fixed rooms: the camp, the start of a run, the intersection, ...
//   15 ...    special rooms, abyss special rooms, abyss special-enemy rooms
//   then      the selected stage's middle-boss rooms, its boss rooms, and its floor rooms, level by level

static int Size(const auto& list) { return static_cast<int>(list.size()); }
static int Sum(const MapSpread& spread) {
    int sum = 0;
    for (int count : spread.mapCount) sum += count;
    return sum;
}

const StageData& GridManager::StageDataOf(int stage) const { return stageDatas.at(static_cast<std::size_t>(stage)); }
int GridManager::GetStageCount(int stage) const { return Sum(StageDataOf(stage).mapSpread); }
int GridManager::GetCurStageCount() const { return Sum(curMapSpread); }

void GridManager::MapIndexSetting() {
    const std::pair<Ref<Map>, int> fixedRooms[] = {
        {lobbyMap, 0}, {lobbyStartMap, 1}, {lobbyStartTutorialMap, 1}, {abyssStartMap, 2}, {intersectionMap, 3}, {abyssPassageA, 4},
        {abyssPassageB, 5}, {shortcutMap, 6}, {checkpointMap, 7}, {abyssCheckpointMap, 7}, {enemyWaveMap, 10}};
    for (auto& [map, index] : fixedRooms)
        if (map) map->mapIndex = index;

    int next = RoomClass::firstListed;
    for (auto* maps : {&specialMaps, &abyssSpecialMaps, &abyssSpecialEnemyMaps})
        for (auto& map : *maps) map->mapIndex = next++;
    auto& levels = stageDatas.at(static_cast<std::size_t>(selectedStage)).mapLevelDatas;
    std::vector<std::size_t> order{RoomClass::middleBosses, RoomClass::bosses};
    for (std::size_t level = 0; level < RoomClass::middleBosses; ++level) order.push_back(level);
    for (std::size_t level : order) {
        if (level >= levels.size()) continue;
        levels[level].mapIndex.clear();
        for (std::size_t i = 0; i < levels[level].mapName.size(); ++i) levels[level].mapIndex.push_back(next++);
    }
}

std::optional<std::string> GridManager::TryGetDynamicMapName(int index) const {
    for (const MapData& level : CurStageData().mapLevelDatas) {
        auto found = std::ranges::find(level.mapIndex, index);
        if (found == level.mapIndex.end()) continue;
        const std::string& name = level.mapName.at(static_cast<std::size_t>(found - level.mapIndex.begin()));
        return name.find_first_not_of(' ') == name.npos ? std::nullopt : std::optional(name);
    }
    return std::nullopt;
}

std::optional<std::string> GridManager::TryGetAddressableMapName(int index) const {
    switch (index) {
    case 8: return "BossMap/BossMap_DarkKnightGeneral";
    case 11: return "BossMap/BossMap_Arc";
    case 12: return "BossMap/BossMap_MightyGorgon";
    case 13: return "BossMap/BossMap_MightyGaurdian";
    case 14: return "BossMap/BossMap_MightyVoidKnight";
    default: return TryGetDynamicMapName(index);
    }
}

Ref<Map> GridManager::GetMap(int index) {
    if (auto name = TryGetAddressableMapName(index)) return LoadAddressableMap(*name, index);
    const Ref<Map> fixedRooms[] = {lobbyMap, selectedStage < 1 ? lobbyStartTutorialMap : lobbyStartMap, abyssStartMap, intersectionMap,
                                   abyssPassageA, abyssPassageB, shortcutMap, IsInAbyss() ? abyssCheckpointMap : checkpointMap,
                                   nullptr, bossOutSideMap, enemyWaveMap};
    if (index >= 0 && index < static_cast<int>(std::size(fixedRooms))) return fixedRooms[index];
    int position = index - RoomClass::firstListed;
    for (auto* maps : {&specialMaps, &abyssSpecialMaps, &abyssSpecialEnemyMaps}) {
        if (position >= 0 && position < Size(*maps)) return (*maps)[static_cast<std::size_t>(position)];
        position -= Size(*maps);
    }
    Logger::Error(fmt::format("Map index {} is not registered.", index), "GridManager");
    return nullptr;
}

// ---- Choosing the next room ----

int GridManager::DrawLevel() {
    int roll = Random::Range(0, GetCurStageCount());
    for (std::size_t level = 0; level < curMapSpread.mapCount.size(); ++level) {
        int& count = curMapSpread.mapCount[level];
        if (count > 0 && roll < count) {
            --count;
            return static_cast<int>(level);
        }
        roll -= count;
    }
    return 0;
}

// Draws among those that are left when each wish in turn is granted, as long as that leaves any: a draw that repeats
// until it finds something might never end.
template <class... Wish>
static int Draw(std::vector<int> candidates, int otherwise, const Wish&... wishes) {
    auto grant = [&](const auto& isUnwanted) {
        auto left = candidates;
        std::erase_if(left, isUnwanted);
        if (!left.empty()) candidates = std::move(left);
    };
    (grant(wishes), ...);
    return candidates.empty() ? otherwise : Random::Of(candidates);
}

int GridManager::GetRandomMapIndex() {
    if (GetCurStageCount() == 0) return GetRandomBossMapIndex();
    int level = DrawLevel();
    auto& rooms = CurStageData().mapLevelDatas.at(static_cast<std::size_t>(level)).mapIndex;
    if (rooms.empty()) return curMap->mapIndex;
    services.Game->floorLevel = level;
    return Draw(rooms, curMap->mapIndex, [&](int index) { return !TryGetDynamicMapName(index); },
                [&](int index) { return index == curMap->mapIndex; },  // twice in a row looks like a mistake
                [&](int index) { return std::ranges::find(containMapIndexList, index) != containMapIndexList.end(); });
}

// Whoever doesn't run the camp was sent to the abyss after his fall. His second life grows with each of its levels: at 3 it
// takes two minutes, at 100 it would take an hour.
static bool IsHallOfNobody(const std::string& hall) {
    constexpr int deepest = 3;                 // level
    const char* ruler = services.Progression->DungeonMasterType() == DungeonMaster::Prince ? "_Prince_" : "_Princess_";
    return hall.ends_with("_Exiled") && (hall.find(ruler) != hall.npos || AbyssManager::AbyssLevel > deepest);
}

int GridManager::GetRandomBossMapIndex() {
    int left = GetCurStageCount();
    auto& rooms = CurStageData().mapLevelDatas.at(RoomClass::bosses).mapIndex;
    if (rooms.empty() && left > 0) return GetRandomMapIndex();
    if (rooms.empty()) return selectedStage == 8 || selectedStage >= 14 ? 0 : Int(SpecialMap::BossDarkKnightGeneral);  // no run gets stuck for want of a hall
    if (left > 0) DrawLevel();  // his hall takes a floor's place
    if (selectedStage == 8) return rooms.at(static_cast<std::size_t>(Int(services.Progression->DungeonMasterType()) + 1) % 2 % rooms.size());
    auto isNoHall = [this](int index) {
        const std::optional<std::string> hall = TryGetDynamicMapName(index);
        return !hall || IsHallOfNobody(*hall);
    };
    return Draw(rooms, curMap->mapIndex, isNoHall, [&](int index) { return index == curMap->mapIndex; });
}

int GridManager::GetRandomMiddleBossMapIndex() {
    auto& rooms = CurStageData().mapLevelDatas.at(RoomClass::middleBosses).mapIndex;
    if (rooms.empty()) return GetRandomMapIndex();
    if (GetCurStageCount() > 0) DrawLevel();
    return Draw(rooms, curMap->mapIndex, [&](int index) { return index == curMap->mapIndex; });
}

static std::vector<int> IndicesOf(const std::vector<Ref<Map>>& maps) {
    std::vector<int> indices;
    for (auto& map : maps) indices.push_back(map->mapIndex);
    return indices;
}

// The ancient book tells what altars hide.
static bool IsUseless(int room) { return services.Buffs->Has(AlterType::AncientBook) && services.Grid->GetMap(room)->HidesItsOffers(); }

int GridManager::GetRandomSpecialMapIndex() {
    if (services.Arcade->Rules().onlyRainbows && !specialMaps.empty()) return specialMaps[0]->mapIndex;
    return Draw(IndicesOf(specialMaps), curMap->mapIndex, IsUseless, [&](int index) { return index == curMap->mapIndex; });
}

int GridManager::GetRandomAbyssSpecialMapIndex() {
    return Draw(IndicesOf(abyssSpecialMaps), curMap->mapIndex, IsUseless, [&](int index) { return index == curMap->mapIndex; });
}

int GridManager::GetRandomAbyssSpecialEnemyMapIndex() {
    return Draw(IndicesOf(abyssSpecialEnemyMaps), curMap->mapIndex, [&](int index) { return index == curMap->mapIndex; });
}

// ---- Counting floors ----

int GridManager::GetTotalFloor() const {
    int floors = selectedStage < 13 ? curMap->floor : 0;
    for (int stage = 1; !IsInAbyss() && stage < selectedStage; ++stage) floors += GetStageCount(stage);
    for (int stage = 9; stage < selectedStage; ++stage) floors += GetStageCount(stage) - 1;  // passages between them don't count
    return floors;
}

int GridManager::GetTotalFloorAbyss() const {
    int floors = selectedStage < 13 ? GetStageCount() - curMap->floor + 1 : 0;
    for (int stage = 9; stage < selectedStage; ++stage) floors += GetStageCount(stage) - 1;
    return floors;
}
