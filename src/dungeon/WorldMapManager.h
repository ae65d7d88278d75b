#pragma once

#include "composition/Managers.h"

// The map of all areas, shown between them.
// STAND-IN: has no more than others call so far.
class WorldMapManager : public Singleton<WorldMapManager> {
public:
};
