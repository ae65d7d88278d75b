#pragma once

#include "dungeon/Node.h"
#include "engine/Animator.h"
#include "engine/Component.h"
#include "engine/draw/SpriteRenderer.h"

class Boss_AbyssEye;

// The twin in the place of a fallen hand. Struck from the side, it dashes through the row, and into the eye.
class TwinAttack : public Component {
public:
    void OnDisabled() override;
    void Attack();
    void BindAttackNode(const NodeRef& cell);          // it appears there
    void ClearAttackNode();
    bool IsWaiting() const { return attackNode != nullptr; }

    FIELD(Ref<Animator>, animator, nullptr);
    FIELD(Ref<SpriteRenderer>, thisRenderer, nullptr);
    FIELD(std::vector<Ref<SpriteRenderer>>, afterimages, {});
    FIELD(Ref<Object>, way, nullptr);                  // shows from where it is pushed
    FIELD(float, afterimageTime, 0.05f);               // s, from one to the next
    Ref<Boss_AbyssEye> boss;

private:
    Routine BossAttack();
    Routine ChangeAfterImage();
    NodeRef attackNode;
};
