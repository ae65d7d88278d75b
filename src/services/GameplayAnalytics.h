#pragma once

#include <string>

#include "data/ItemTypes.h"

class Enemy;

// Reports what happens to the hero, with the stage and floor where it happened.
// STAND-IN: reports nothing yet.
class GameplayAnalytics {
public:
    static void TrackItemAcquired(ItemType, int, const char*) {}  // how many, and from where
    static void TrackEnemyDefeated(const Enemy&) {}
    static void TrackPlayerDeath(const std::string&) {}   // the cause
    static void TrackPlayerRevive(const std::string&) {}  // what brought him back; empty: unknown
};
