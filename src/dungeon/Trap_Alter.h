#pragma once

#include "data/AlterTypes.h"
#include "data/BuffTypes.h"
#include "dungeon/Trap.h"

// An altar that gives a blessing.
// STAND-IN: altars come with the blessings.
class Trap_Alter : public TrapRuntimeBehaviour {
public:
    void UseAlter() {}
    void AlterChange() {}                      // it offers something else
    void AlterRevive(int) {}                   // percent, to give once more; else it breaks
    void ConnectIcon() {}                      // the hero stands beside it
    void DisconnectIcon() {}

    bool IsOff = true, IsBreak = false, IsSpiritAlter = false;
    int ReviveCount = 0;
    AlterType SelectedAlterType = AlterType::Move;
    SpiritBuffType SelectedSpritBuffType = SpiritBuffType::Empty;
};

class Trap_Alter_Fix : public Trap_Alter {};     // says what it gives
class Trap_Alter_Random : public Trap_Alter {};
