#include "framework/Yielders.h"

Routine Yielders::WaitForAnimation(Ref<Animator> animator, std::string clipName, float transitionTime) {
    co_await Until([&] { return animator->IsState(clipName); });
    while (animator->IsState(clipName) && animator->NormalizedTime() < 1) co_await NextFrame;
    if (transitionTime > 0) co_await Seconds(transitionTime);
}
