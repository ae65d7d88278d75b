#include "world/Cage.h"

COMPONENT(Cage);
