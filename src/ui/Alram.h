#pragma once

#include "composition/Managers.h"

// The alert that asks and tells.
// STAND-IN: has no more than others call so far.
class Alram : public Singleton<Alram> {
public:
};
