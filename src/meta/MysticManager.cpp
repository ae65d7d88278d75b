#include "meta/MysticManager.h"

COMPONENT(MysticManager);
