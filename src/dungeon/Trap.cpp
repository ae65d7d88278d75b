#include "dungeon/Trap.h"

#include "engine/Animator.h"
#include "engine/Store.h"
#include "tutorial/Tutorial3Manager.h"
#include "tutorial/TutorialDieManager.h"

TrapRuntimeBehaviour::TrapRuntimeBehaviour() = default;
Trap::Trap() = default;
Trap_Door::Trap_Door() = default;

void Trap::OnCreated() { animator = ThisObject().FindBelow<Animator>(); }
void Trap_Door::SetBlueEye(bool isBlueEye) { if (blueEyeLight) blueEyeLight->SetActive(isBlueEye); }

bool Trap_Door::IsHeldByGuide() const {
    return (doorServices.Tutorial3 && doorServices.Tutorial3->tutorialTextIndex < 4) ||
           (doorServices.TutorialDie && Store::GetInt("TutorialDie") == 1);
}
