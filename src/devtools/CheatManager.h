#pragma once

#include "composition/Managers.h"

// Short cuts for development.
// STAND-IN: has no more than others call so far.
class CheatManager : public Singleton<CheatManager> {
public:
};
