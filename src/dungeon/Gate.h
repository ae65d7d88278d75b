#pragma once

#include "dungeon/Trap.h"
#include "engine/draw/SpriteRenderer.h"

// Swings open when the hero steps into it, and stays open.
class SwingingGate : public Trap_Door {
public:
    SwingingGate();
    void OnFirstFrame() override;
    void OnDisabled() override;
    bool IsOpend() const { return isOpend; }
    bool IsOpening() const { return isOpening; }
    virtual void CheckOpen() = 0;  // the hero steps into it while it is shut

    FIELD(Ref<Animator>, animator, nullptr);

protected:
    bool IsShut() const { return !isOpend && !isOpening; }
    Routine SwingOpen();

private:
    bool isOpend = false, isOpening = false;
};

// A large exit: of the camp, or of a branch at the intersection. Blue and purple ones open to those who have an
// artifact or have met a boss.
class Gate : public SwingingGate {
public:
    Gate();
    void OnFirstFrame() override;
    void CheckOpen() override;
    std::string Missing() const;              // what would open it; empty: it is open to him

    FIELD(GateType, type, GateType::Normal);
    FIELD(std::vector<Sprite>, sprites, {});              // by GateType
    FIELD(Ref<SpriteRenderer>, doorColorRenderer, nullptr);
    FIELD(Ref<SpriteRenderer>, doorLightRenderer, nullptr);
    FIELD(Ref<Animator>, lockAnimator, nullptr);

private:
    Routine GateLockOpen();
    Routine OpenTheDoor();
    bool IsRequirementMet() const;
};
