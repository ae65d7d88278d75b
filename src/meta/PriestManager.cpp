#include "meta/PriestManager.h"

COMPONENT(PriestManager);
