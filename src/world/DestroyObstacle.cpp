#include "world/DestroyObstacle.h"

COMPONENT(DestroyObstacle);
