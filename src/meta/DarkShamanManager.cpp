#include "meta/DarkShamanManager.h"

COMPONENT(DarkShamanManager);
