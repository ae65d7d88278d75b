#pragma once

#include "data/NPCTypes.h"
#include "engine/Animator.h"
#include "engine/draw/SpriteRenderer.h"

class SoundClip;

// Somebody waits in it in a boss's hall. Once the boss has fallen the hero walks against it, and it opens; the doors of the
// room stay shut until then.
class Cage : public Component {
public:
    void Init(NPCType type);                  // who waits
    void OpenCage();
    bool IsOpen() const { return isOpen; }

    FIELD(Ref<Animator>, animator, nullptr);
    FIELD(Ref<SpriteRenderer>, captive, nullptr);
    FIELD(Ref<Object>, exclamationMark, nullptr);

protected:
    virtual bool IsCaptive() const;           // not yet freed, here or elsewhere
    virtual void Free();
    virtual Routine Leave();                  // the doors open behind him
    virtual const SoundClip& OpenSFX() const;

private:
    Routine Open();
    NPCType npc = NPCType::Total;
    bool isOpen = false;
};

// In this one a pet does: with it the player may choose among all that he has.
class PetBox : public Cage {
    bool IsCaptive() const override;
    void Free() override;
    Routine Leave() override;
    const SoundClip& OpenSFX() const override;
};
