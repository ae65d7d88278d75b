#include "ui/RoulettePage.h"

#include "engine/Clock.h"
#include "engine/Random.h"
#include "world/SoundManager.h"

constexpr float spins[] = {0.1f, 0.1f, 0.1f, 0.1f, 0.1f, 0.3f, 0.3f, 0.9f};  // s, that it rests on each
constexpr float lastRest = 0.8f;                                             // s, on the one who comes

void RoulettePage::OnEnabled() {
    Spin(false);
    Refresh();
}

void RoulettePage::Back() { isSpinning ? Skip() : Close(); }

Routine RoulettePage::Roulette(int drawn, SoundClip tick) {
    Spin(true);
    for (float rest : spins) {
        PointAt(Random::Range(0, SlotCount()));
        services.Sound->PlayOneShotSFX(tick);
        co_await SecondsOrTouch(rest);
        if (isSkipped) break;
    }
    PointAt(drawn);
    co_await SecondsOrTouch(lastRest);
    Spin(false);
}

void RoulettePage::Spin(bool isOn) {
    isSpinning = isOn;
    isSkipped = false;
    skip->ThisObject().SetActive(isOn);
}

WaitFor RoulettePage::SecondsOrTouch(float seconds) const {
    return Until([this, end = Clock::time + seconds] { return isSkipped || Clock::time >= end; });
}
