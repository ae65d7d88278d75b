#include "services/NotificationManager.h"

COMPONENT(NotificationManager);
