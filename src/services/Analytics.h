#pragma once

#include "composition/Managers.h"

class Map;

// Reports of how the game is played.
// STAND-IN: has no more than others call so far.
class Analytics : public Singleton<Analytics> {
public:
    void StageProgressReached(const std::string&, int, int) {}  // area, floor, of so many
    void GameAbandoned(const std::string&, int, double) {}  // room, floor, s played
    void EngagementTimeTracked(double, double) {}           // s of this session, and of all; -1: unknown
    void HeroSummoned(std::string_view, std::string_view, bool) {}  // "Gold" or "AD", who came, whether he is new
    void ItemPurchased(std::string_view, std::string_view, int, int, std::string_view) {}  // where, what, how many, for how much of what
    void GameExit(Ref<Map>) {}  // the player quits in this room, or in none
};
