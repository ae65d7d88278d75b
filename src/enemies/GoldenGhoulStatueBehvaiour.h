#pragma once

#include "composition/Managers.h"
#include "engine/Animator.h"

// The statue in the camp. It changes once its blessing is in force.
class GoldenGhoulStatueBehvaiour : public Singleton<GoldenGhoulStatueBehvaiour> {
public:
    void ChangeState() { if (anim) anim->SetBool("ChangeState", true); }
    FIELD(Ref<Animator>, anim, nullptr);
};
