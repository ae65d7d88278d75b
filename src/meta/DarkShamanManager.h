#pragma once

#include "composition/Managers.h"

// Takes blessings back, for a price.
// STAND-IN: has no more than others call so far.
class DarkShamanManager : public Singleton<DarkShamanManager> {
public:
};
