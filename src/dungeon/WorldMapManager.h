#pragma once

#include "composition/Managers.h"

// The map of all areas, shown between them.
// STAND-IN: has no more than others call so far.
class WorldMapManager : public Singleton<WorldMapManager> {
public:
    FIELD(Ref<Object>, worldMapObject, nullptr);
    Routine ChangeArea(int) { co_await Seconds(0.5f); }  // shows the way to this area
};
