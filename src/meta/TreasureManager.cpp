#include "meta/TreasureManager.h"

COMPONENT(TreasureManager);
