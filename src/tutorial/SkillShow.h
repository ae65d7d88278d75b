#pragma once

#include "engine/Animator.h"

// A hero shows his skill again and again, to whoever may choose him. Who falls gets up for the next time.
class SkillShow : public Component {
public:
    void OnEnabled() override { Start(Play()); }
    void SkillHit() { hasStruck = true; }        // his animator says so
    void SkillFire() { hasStruck = true; }
    void SkillAnimationEnd() {}
    OPERATIONS(SkillHit, SkillFire, SkillAnimationEnd);

    FIELD(Ref<Animator>, hero, nullptr);
    FIELD(Ref<Object>, foes, nullptr);           // all that stand in it
    FIELD(Ref<Object>, shot, nullptr);           // flies to them; none for who stands beside them
    FIELD(Ref<Object>, blow, nullptr);           // what is seen where it lands

private:
    Routine Play();
    bool hasStruck = false;
};
