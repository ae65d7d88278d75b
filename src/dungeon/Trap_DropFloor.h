#pragma once

#include "dungeon/Trap.h"

// A floor that breaks under whoever steps on it.
class Trap_DropFloor : public Trap {
public:
    void OnCreated() override;
    void OnEnabled() override;
    void OnTriggerEnter(Collider& other) override;
    bool IsDrop() const { return isDrop; }

    FIELD(float, dropTime, 1);  // s, from the first touch to the break

private:
    Routine Drop();
    Routine TakeAlong();
    RoutineHandle breaking;
    bool isDrop = false;
    NodeRef thisNode;
};
