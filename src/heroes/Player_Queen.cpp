#include "characters/HeroAttack.h"

namespace {

// STAND-IN: strikes as all heroes do, with nothing of her own.
class Player_Queen : public Player {};
class Player_Queen_Attack : public AttackOf<Player_Queen> {};

COMPONENT(Player_Queen);
COMPONENT(Player_Queen_Attack);

}  // namespace
