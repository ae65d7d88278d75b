#include "heroes/Player_Monk.h"

COMPONENT(Player_Monk);
