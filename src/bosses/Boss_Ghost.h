#pragma once

#include "bosses/Boss.h"

class Boss_Ghost;

// The ghost king's heart, apart from him. It blocks its cell, and a blow there hurts him.
class Boss_Ghost_Core : public Component {
public:
    void OnEnabled() override;
    void Appear();
    void Hide();
    void Reserve(const NodeRef& cell);         // nobody else can stand there any more, and nothing can be struck yet
    void Leave();                              // its cell
    bool IsShown() const { return ThisObject().IsActive() && ThisNode; }

    FIELD(Ref<Animator>, animator, nullptr);
    FIELD(Ref<SpriteRenderer>, renderer, nullptr);
    Ref<Boss_Ghost> Ghost;
    NodeRef ThisNode;
};

// The ghost king. Nothing hurts him but blows at his core. After each he stands beside the hero, and it shows elsewhere.
class Boss_Ghost : public Boss {
public:
    Boss_Ghost() { blowShape = BlowShape::Far; }
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void HPDecrease() override;
    void SetRedEye(bool on) override;
    bool IsAttackAble() const override { return false; }
    bool IsAttackAbleVision() const override { return true; }
    bool WandersTo(Tile& tile) const override { return tile.IsMovableTileEnemy(); }
    float Frailty() const override { return 0.1f * static_cast<float>(MaxHP); }  // ten hits at most, however weak they are
    bool SharesHarm() const override { return false; }
    bool SplitsHarm() const override { return false; }
    std::vector<NodeRef> WeakCells() const override;

    FIELD(Ref<Boss_Ghost_Core>, core, nullptr);

protected:
    void ResetScene(bool isOn) override;

private:
    Routine Teleport();
    Routine CoreReposition();
    Routine CoreDie();
    RoutineHandle reposition;
    bool keepsCore = false;                    // its room was left, or is entered again, and nothing had touched it
};
