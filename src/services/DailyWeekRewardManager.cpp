#include "services/DailyWeekRewardManager.h"

COMPONENT(DailyWeekRewardManager);
