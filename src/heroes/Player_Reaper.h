#pragma once

#include "characters/Player.h"

// STAND-IN: gathers spirits, and can't spend them yet.
class Player_Reaper : public Player {
public:
    void FoeExecuted() override;
    void AddSprit(int count) { spritCount = std::min(spritCount + count, 8); }

    FIELD(int, spritDropRate, 50);  // percent
    int spritCount = 0;
};
