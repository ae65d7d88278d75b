#include "world/EventTokenManager.h"

COMPONENT(EventTokenManager);
