#include "dungeon/Trap.h"

#include "engine/Animator.h"

TrapRuntimeBehaviour::TrapRuntimeBehaviour() = default;
Trap::Trap() = default;
Trap_Door::Trap_Door() = default;

void Trap::OnCreated() { animator = ThisObject().FindBelow<Animator>(); }
void Trap_Door::SetBlueEye(bool isBlueEye) { if (blueEyeLight) blueEyeLight->SetActive(isBlueEye); }
