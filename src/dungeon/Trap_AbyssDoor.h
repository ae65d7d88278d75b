#pragma once

#include "dungeon/Trap.h"
#include "framework/TickBinding.h"

// Stands open while somebody is in the room's safe area, and bars its cell once the hero is out and has left nobody there. After
// the fight it also waits for loot.
class Trap_AbyssDoor : public TrapRuntimeBehaviour, public ILowFrequencyTickable {
public:
    void OnEnabled() override;
    void OnDisabled() override;
    void LowFrequencyTick(float elapsedTime) override;

    FIELD(Ref<Animator>, animator, nullptr);

private:
    Routine DoorOpen();
    void Bar(bool isBarred);
    bool IsShut() const;

    NodeRef thisNode;
    Handle tick;
    RoutineHandle doorOpen;
};
