#pragma once

#include <string>

// Reports what happens to the hero, with the stage and floor where it happened.
// STAND-IN: reports nothing yet.
class GameplayAnalytics {
public:
    static void TrackPlayerDeath(const std::string&) {}   // the cause
    static void TrackPlayerRevive(const std::string&) {}  // what brought him back; empty: unknown
};
