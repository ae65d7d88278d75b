#include "heroes/Player_Reaper.h"

#include "engine/Random.h"

COMPONENT(Player_Reaper);
COMPONENT(Player_Reaper_Attack);

void Player_Reaper_Attack::FoeExecuted() { if (Random::Range(0, 100) < hero->spritDropRate) hero->AddSprit(1); }
