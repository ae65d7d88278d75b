#include "services/Analytics.h"

COMPONENT(Analytics);
