#include "dungeon/Trap.h"

#include "characters/Hits.h"
#include "dungeon/GridManager.h"
#include "engine/Animator.h"
#include "meta/Infomation.h"
#include "tutorial/Tutorial3Manager.h"
#include "tutorial/Tutorial4Manager.h"
#include "tutorial/TutorialDieManager.h"

COMPONENT(Trap_Door);

TrapRuntimeBehaviour::TrapRuntimeBehaviour() = default;
Trap::Trap() = default;
Trap_Door::Trap_Door() = default;

void Trap::OnCreated() { animator = ThisObject().FindBelow<Animator>(); }
void Trap_Door::SetBlueEye(bool isBlueEye) { if (blueEyeLight) blueEyeLight->SetActive(isBlueEye); }

// ---- What traps do ----

void TrapRuntimeBehaviour::HurtMonster(Character& monster, int damage) {
    if (monster.IsSafeFromEffects()) return;
    ::Hurt(monster, 10 * damage);
    if (monster.ExistHP()) monster.BlinkTrap(0);
}

bool Trap_Door::IsHeldByGuide() const {
    if (!services.Grid->IsAtHome()) return services.Tutorial4 && services.Tutorial4->tutorialTextIndex() < 8 && services.Grid->curMap->IsNamed("Start");
    if (services.Tutorial3) return services.Tutorial3->tutorialTextIndex() < 4;  // the other one begins when he comes back
    return services.TutorialDie && services.Progression->tutorialDie == 1;
}
