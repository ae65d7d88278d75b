#include "characters/HeroAttack.h"

namespace {

// STAND-IN: strikes as all heroes do, with nothing of his own.
class Player_LightningMage : public Player {};
class Player_LightningMage_Attack : public AttackOf<Player_LightningMage> {};

COMPONENT(Player_LightningMage);
COMPONENT(Player_LightningMage_Attack);

}  // namespace
