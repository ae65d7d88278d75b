#include "dungeon/RoomClass.h"

#include "data/MapPolicies.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapBossStage.h"
#include "dungeon/MapIntersection.h"
#include "dungeon/MapShortcut.h"
#include "dungeon/MapSpecial.h"

template <class T>
static const RoomClass* Of(const char* leads) {
    static const RoomClass kind{
        leads,
        [](GridManager& grid, int index) { return grid.BeginPrepareMapAsset<T>(index); },
        [](Ref<GridManager> grid, int index, std::shared_ptr<PreparedMapAssetReservation> prepared) {
            return Ref<Map>(MapTransitionService::Instantiate<T>(grid, index, prepared));
        }};
    return &kind;
}

const RoomClass* RoomClass::Find(const GridManager& grid, int mapIndex) {
    if (SpecialMapClassifier::IsDirectBossMapIndex(mapIndex)) return Of<MapBossStage>("Boss");
    if (mapIndex <= 0 || mapIndex == SpecialMap::BossOutSide) return nullptr;
    if (mapIndex == NeutralMap::Intersection) return Of<MapIntersection>("Branch");
    if (mapIndex == NeutralMap::ShortcutMap) return Of<MapShortcut>("Branch");
    if (mapIndex < firstListed) return Of<MapStage>("Floor");

    auto names = [&](std::size_t level) {
        auto& levels = grid.CurStageData().mapLevelDatas;
        return level < levels.size() ? levels[level].mapName.size() : 0;
    };
    auto place = static_cast<std::size_t>(mapIndex - firstListed);
    const std::pair<std::size_t, const RoomClass*> ranges[] = {
        {grid.specialMaps.size(), Of<MapSpecial>("Special")},
        {grid.abyssSpecialMaps.size(), Of<MapAbyssSpecial>("Special")},
        {grid.abyssSpecialEnemyMaps.size(), Of<MapAbyssSpecialEnemy>("Warning")},
        {names(middleBosses) + names(bosses), Of<MapBossStage>("Boss")}};
    for (auto& [count, kind] : ranges) {
        if (place < count) return kind;
        place -= count;
    }
    return Of<MapStage>("Floor");
}
