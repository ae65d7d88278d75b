#include "dungeon/WorldMapManager.h"

COMPONENT(WorldMapManager);
