#pragma once

#include "combat/HeldBlessings.h"
#include "dungeon/Trap.h"
#include "engine/draw/SpriteRenderer.h"

// An altar offers the hero one blessing, which he takes by walking into it. That breaks the others of the room, so several
// are a choice of one.
class Trap_Alter : public TrapRuntimeBehaviour {
public:
    Trap_Alter();
    void OnFirstFrame() override;
    void UseAlter();
    void AlterRevive(float percent);          // a used one may get another chance, else it breaks
    void AlterChange();                       // it offers something else
    void AlterBreak();                        // for good
    void AlterIconBlind();                    // out of use
    void ConnectIcon();                       // the hero stands beside it
    void DisconnectIcon();
    bool IsGuarded() const;                   // it waits until the last monster has fallen
    virtual bool IsSecret() const = 0;        // draws what it gives only when it is used

    bool IsOff = true;                        // can't be used now
    bool IsBreak = false;
    AlterType SelectedAlterType = noBlessing;  // what it gives; none: nobody knows
    bool IsSpiritAlter = false;               // a spirit adds this to it:
    SpiritBuffType SelectedSpritBuffType = SpiritBuffType::Empty;
    int ReviveCount = 0, RerollCount = 0;

    FIELD(Ref<Animator>, animator);
    FIELD(Ref<Object>, effect);               // its light, while it can be used
    FIELD(Ref<SpriteRenderer>, iconRenderer);
    FIELD(Ref<SpriteRenderer>, spiritBuffEffect);

protected:
    virtual AlterType Choose() const;         // Total: nothing is left
    virtual bool IsSold() const { return false; }  // for shards, again and again
    virtual void ShowPrice(bool) {}
    virtual void Used() {}

private:
    void AlterSetting();
    void Light(bool isOn);
    void RestIcon();
    void RollSpirit();
    void ShowSpirit(SpiritBuffType spirit);
    void BreakOthers();
    bool HasChanceLeft() const;
    Routine GoldenFoxRevive();
};

bool IsOfferedIn(const Map& room, AlterType kind);  // one of its altars shows it
HeldBlessings::Step StepWith(AlterType kind);       // towards a synergy, if he takes it now
