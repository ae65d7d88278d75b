#pragma once

#include "characters/HeroAttack.h"

// STAND-IN: gathers spirits, and can't spend them yet.
class Player_Reaper : public Player {
public:
    void AddSprit(int count) { spritCount = std::min(spritCount + count, 8); }

    FIELD(int, spritDropRate, 50);  // percent
    int spritCount = 0;
};

class Player_Reaper_Attack : public AttackOf<Player_Reaper> {
public:
    void FoeExecuted() override;
};
