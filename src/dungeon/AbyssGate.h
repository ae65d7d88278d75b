#pragma once

#include "dungeon/Trap.h"

// The exit toward the abyss.
class AbyssGate : public Trap_Door {
public:
    AbyssGate();
    void OnFirstFrame() override;
    void OnDisabled() override;
    void CheckOpen();
    bool IsOpend() const { return isOpend; }

    FIELD(Ref<Animator>, animator, nullptr);
    FIELD(bool, IsLock, false);

private:
    Routine OpenTheDoor();
    bool isOpend = false, isOpening = false;
};
