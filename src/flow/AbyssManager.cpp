#include "flow/AbyssManager.h"

COMPONENT(AbyssManager);
