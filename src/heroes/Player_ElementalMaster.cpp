#include "characters/HeroAttack.h"

namespace {

// STAND-IN: strikes as all heroes do, with nothing of his own.
class Player_ElementalMaster : public Player {};
class Player_ElementalMaster_Attack : public AttackOf<Player_ElementalMaster> {};

COMPONENT(Player_ElementalMaster);
COMPONENT(Player_ElementalMaster_Attack);

}  // namespace
