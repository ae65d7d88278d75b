#include "characters/HeroAttack.h"

namespace {

// STAND-IN: strikes as all heroes do, with nothing of his own.
class Player_SoulHunter : public Player {};
class Player_SoulHunter_Attack : public AttackOf<Player_SoulHunter> {};

COMPONENT(Player_SoulHunter);
COMPONENT(Player_SoulHunter_Attack);

}  // namespace
