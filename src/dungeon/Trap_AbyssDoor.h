#pragma once

#include "dungeon/Trap.h"
#include "framework/TickBinding.h"

// Stands open while the hero is in the room's safe area, and bars its cell while he is out.
class Trap_AbyssDoor : public TrapRuntimeBehaviour, public ILowFrequencyTickable {
public:
    void OnEnabled() override;
    void OnDisabled() override;
    void LowFrequencyTick(float elapsedTime) override;

    FIELD(Ref<Animator>, animator, nullptr);

private:
    Routine DoorOpen();
    void Bar(bool isBarred);
    bool IsHeroOutside() const;

    NodeRef thisNode;
    Handle tick;
    RoutineHandle doorOpen;
};
