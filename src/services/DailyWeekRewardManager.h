#pragma once

#include "composition/Managers.h"

// Rewards of the day and of the week.
// STAND-IN: has no more than others call so far.
class DailyWeekRewardManager : public Singleton<DailyWeekRewardManager> {
public:
};
