#include "heroes/Player_Monk.h"

COMPONENT(Player_Monk);
COMPONENT(Player_Monk_Attack);
