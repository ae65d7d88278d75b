#include "characters/HeroAttack.h"

namespace {

// STAND-IN: strikes as all heroes do, with nothing of his own.
class Player_Samurai : public Player {};
class Player_Samurai_Attack : public AttackOf<Player_Samurai> {};

COMPONENT(Player_Samurai);
COMPONENT(Player_Samurai_Attack);

}  // namespace
