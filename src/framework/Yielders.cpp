#include "framework/Yielders.h"

Routine Yielders::WaitForAnimation(Ref<Animator> animator, std::string clipName, float transitionTime) {
    co_await PlayedAnimation(animator, std::move(clipName));
    if (transitionTime > 0) co_await Seconds(transitionTime);
}
