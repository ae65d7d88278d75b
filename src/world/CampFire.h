#pragma once

#include "dungeon/Map.h"
#include "engine/Animator.h"
#include "engine/Enum.h"

// What a fire in the dungeon gives the one who has lit it: health, a blessing, or both.
ENUM(CandleCard, HP, Alter, Both, Total);

// A fire at which a run can be taken up again, and around which the camp sits. In the dungeon somebody must light it.
class CampFire : public Component {
public:
    CampFire();
    void OnFirstFrame() override;
    void SetSkin(int index);                  // an ArcadeCampfireSkin
    void FireOn(bool isCamp);                 // the hero steps into it; true: the camp lights its own
    static void Take(CandleCard card);        // the fire keeps it with the run
    bool IsOn() const { return lights->ActiveSelf(); }
    void PrepareForPoolReturn();              // out, and in no list of its room
    bool IsOwnedBy(const Map& map) const { return owningMap.Id() == map.Id(); }

    FIELD(Ref<Animator>, animator, nullptr);
    FIELD(Ref<Object>, lights, nullptr);
    Ref<Map> owningMap;                       // of one that was left by a boss

private:
    void Burn(bool isOn);
};
