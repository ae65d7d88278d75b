#include "meta/AchieveManager.h"

COMPONENT(AchieveManager);
