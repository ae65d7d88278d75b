#pragma once

#include "composition/Managers.h"

// The treasure chest in the camp.
// STAND-IN: has no more than others call so far.
class TreasureManager : public Singleton<TreasureManager> {
public:
};
