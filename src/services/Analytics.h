#pragma once

#include "composition/Managers.h"

class Map;

// Reports of how the game is played.
// STAND-IN: has no more than others call so far.
class Analytics : public Singleton<Analytics> {
public:
    void GameExit(Ref<Map>) {}  // the player quits in this room, or in none
};
