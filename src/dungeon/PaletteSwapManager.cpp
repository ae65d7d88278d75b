#include "dungeon/PaletteSwapManager.h"

COMPONENT(PaletteSwapManager);
