#include "heroes/Player_Reaper.h"

#include "engine/Random.h"

COMPONENT(Player_Reaper);

void Player_Reaper::FoeExecuted() { if (Random::Range(0, 100) < spritDropRate) AddSprit(1); }
