#pragma once

#include "engine/Animator.h"

// Waits by the names that the game's rules use. They are values here and cost nothing to make.
class Yielders {
public:
    static WaitFor WaitForSeconds(float seconds) { return Seconds(seconds); }
    static const WaitFor& WaitForEndOfFrame() { return EndOfFrame; }
    static const WaitFor& WaitForFixedUpdate() { return FixedStep; }

    // Until the animator has begun this state and played or left it, and then for some seconds more.
    static Routine WaitForAnimation(Ref<Animator> animator, std::string clipName, float transitionTime = 0);
};
