#include "characters/HeroAttack.h"

namespace {

// STAND-IN: strikes as all heroes do, with nothing of his own.
class Player_VisionMage : public Player {};
class Player_VisionMage_Attack : public AttackOf<Player_VisionMage> {};

COMPONENT(Player_VisionMage);
COMPONENT(Player_VisionMage_Attack);

}  // namespace
