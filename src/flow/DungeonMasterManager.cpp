#include "flow/DungeonMasterManager.h"

COMPONENT(DungeonMasterManager);
