#pragma once

#include "engine/Sound.h"
#include "ui/Panel.h"

// A page whose mark runs over all that can be drawn, and rests on what was. That is his already, so a touch ends it:
//
//     if (gain.wasDrawn) co_await Roulette(Int(gain.hero), services.Sound->playerGachaSFX);
class RoulettePage : public Popup {
public:
    void OnEnabled() override;
    void Back() override;
    void Skip() { isSkipped = true; }
    OPERATIONS(Skip);
    FIELD(Ref<Button>, skip);                  // over all, while it runs

protected:
    virtual void PointAt(int slot) = 0;
    virtual int SlotCount() const = 0;
    Routine Roulette(int drawn, SoundClip tick);
    bool isSpinning = false;                   // what was drawn must not be seen yet

private:
    void Spin(bool isOn);
    WaitFor SecondsOrTouch(float seconds) const;
    bool isSkipped = false;
};
