#pragma once

#include "data/MapTypes.h"

// Small decisions about rooms, apart from the managers that ask.

namespace SpecialMapClassifier {
constexpr int ArcadeWaveStagesPerBossGroup = 5;

constexpr bool IsArcadeWaveBossMapIndex(int map) {
    return map >= Int(SpecialMap::EnemyWaveBoss) && map <= Int(SpecialMap::EnemyWaveVoidKnightMap);
}
constexpr bool IsDirectBossMapIndex(int map) {
    return map == SpecialMap::BossDarkKnightGeneral || IsArcadeWaveBossMapIndex(map);
}
// Boss groups count from 1, and the bosses return in turn.
constexpr int GetArcadeWaveBossMapIndex(int bossGroup) {
    using enum SpecialMap;
    constexpr SpecialMap turn[] = {EnemyWaveGorgon, EnemyWaveVoidKnightMap, EnemyWaveGaurdian, EnemyWaveBoss};
    return Int(turn[(std::max(bossGroup, 1) - 1) % 4]);
}
// Where the group's boss stands among the waves.
constexpr int GetArcadeWaveBossSlotIndex(int bossGroup) {
    return std::max(bossGroup, 1) * ArcadeWaveStagesPerBossGroup - 1;
}
}  // namespace SpecialMapClassifier

namespace MapTransitionClassifier {
constexpr bool ShouldReleaseOutgoingMapObjects(MapTransitionRouteRole route) {
    return route == MapTransitionRouteRole::Progression || route == MapTransitionRouteRole::Exit;
}
constexpr bool IsActualFloorProgression(
    MapProgressionSourceRole source, int sourceFloor, int destinationFloor, MapTransitionRouteRole route) {
    return route == MapTransitionRouteRole::Progression &&
        (destinationFloor > sourceFloor || source != MapProgressionSourceRole::Other);
}
}  // namespace MapTransitionClassifier

namespace EnemyMapLifecyclePolicy {
// Whether a monster is hidden only because its room is: it is neither dead nor switched off.
constexpr bool IsMapHierarchySuspension(
    bool enemyActiveSelf, bool enemyActiveInHierarchy, bool hasOwningMap, bool owningMapActiveInHierarchy) {
    return enemyActiveSelf && !enemyActiveInHierarchy && hasOwningMap && !owningMapActiveInHierarchy;
}
}  // namespace EnemyMapLifecyclePolicy

namespace SummonEnemyMarkerPolicy {
constexpr bool IsPendingForMap(bool markerEnabled, bool markerActiveInHierarchy, bool ownsReservation,
    bool hasCurrentMap, bool belongsToCurrentMap) {
    return markerEnabled && markerActiveInHierarchy && ownsReservation && (!hasCurrentMap || belongsToCurrentMap);
}
}  // namespace SummonEnemyMarkerPolicy

namespace SpecialEnemyRoomTimerPolicy {
// Seconds. A room that is entered again goes on where it stopped.
constexpr float ResolveOnEnable(
    bool isInitialized, float remainingTime, float baseTime, int abyssLevel, float timePerLevel) {
    return isInitialized ? remainingTime : baseTime + static_cast<float>(abyssLevel) * timePerLevel;
}
}  // namespace SpecialEnemyRoomTimerPolicy
