#include "dungeon/AbyssGate.h"

COMPONENT(AbyssGate);

AbyssGate::AbyssGate() = default;

void AbyssGate::CheckOpen() { if (IsShut() && !IsLock && !IsHeldByGuide()) Start(SwingOpen()); }
