#include "flow/ArcadeManager.h"

COMPONENT(ArcadeManager);
