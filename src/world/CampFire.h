#pragma once

#include "dungeon/Map.h"
#include "engine/Animator.h"

// A fire at which a run can be taken up again, and around which the camp sits. In the dungeon somebody must light it.
class CampFire : public Component {
public:
    CampFire();
    void OnFirstFrame() override;
    void SetSkin(int index);                  // an ArcadeCampfireSkin
    void FireOn(bool isCamp);                 // the hero steps into it; true: the camp lights its own
    bool IsOn() const { return lights->ActiveSelf(); }
    void PrepareForPoolReturn();              // out, and in no list of its room
    bool IsOwnedBy(const Map& map) const { return owningMap.Id() == map.Id(); }

    FIELD(Ref<Animator>, animator, nullptr);
    FIELD(Ref<Object>, lights, nullptr);
    Ref<Map> owningMap;                       // of one that was left by a boss

private:
    void Burn(bool isOn);
};
