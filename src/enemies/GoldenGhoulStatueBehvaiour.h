#pragma once

#include "engine/Animator.h"
#include "framework/Managers.h"

// The statue in the camp. It changes once its blessing is in force.
class GoldenGhoulStatueBehvaiour : public Singleton<GoldenGhoulStatueBehvaiour> {
public:
    void ChangeState() { if (anim) anim->SetBool("ChangeState", true); }
    FIELD(Ref<Animator>, anim, nullptr);
};
