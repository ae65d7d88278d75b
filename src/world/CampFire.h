#pragma once

#include "dungeon/Map.h"

// A fire at which a run can be taken up again, and around which the camp sits.
// STAND-IN: it burns; checkpoints come with its own rules.
class CampFire : public Component {
public:
    void FireOn(bool isCamp);
    void ResetFire();
    bool IsOwnedBy(const Map& map) const { return owningMap.Id() == map.Id(); }
    Ref<Map> owningMap;
};
