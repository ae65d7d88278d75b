#pragma once

#include <string>

enum class ItemType : int;
class Enemy;

// Reports what happens to the hero, with the stage and floor where it happened, and records it in the funnel.
class GameplayAnalytics {
public:
    static void TrackItemAcquired(ItemType itemType, int itemCount, const char* acquisitionMethod);
    static void TrackEnemyDefeated(const Enemy& enemy);
    static void TrackPlayerDeath(const std::string& cause);
    static void TrackPlayerRevive(const std::string& reviveType);  // what brought him back; empty: unknown
};
