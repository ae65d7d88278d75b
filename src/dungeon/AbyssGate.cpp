#include "dungeon/AbyssGate.h"

#include "characters/FollowCamera.h"
#include "engine/Animator.h"
#include "framework/Yielders.h"
#include "world/SoundManager.h"

COMPONENT(AbyssGate);

AbyssGate::AbyssGate() = default;

void AbyssGate::OnFirstFrame() { if (isOpend) animator->SetTrigger("Opened"); }

void AbyssGate::OnDisabled() { if (std::exchange(isOpening, false)) isOpend = true; }  // the hero has left it while it opened

void AbyssGate::CheckOpen() { if (!isOpend && !isOpening && !IsLock && !IsHeldByGuide()) Start(OpenTheDoor()); }

Routine AbyssGate::OpenTheDoor() {
    services.Sound->PlayOneShotSFX(services.Sound->gateOpenSFX);
    if (doorServices.FollowCamera) doorServices.FollowCamera->Shake(Int(ShakeType::Attack));
    animator->SetBool("Open", true);
    isOpening = true;
    co_await Yielders::WaitForAnimation(animator, "Open");
    isOpend = true;
    isOpening = false;
}
