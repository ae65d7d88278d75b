#pragma once

#include "framework/Managers.h"

// The map of all areas, shown between them: the cellars, the crossroads, the two areas of each branch, the palace, the abyss.
class WorldMapManager : public Singleton<WorldMapManager> {
public:
    Ref<Object> worldMapObject;               // while it is shown, all else waits
    Routine ChangeArea(int index);            // the hero goes on to this area, and the fog over it lifts
};
