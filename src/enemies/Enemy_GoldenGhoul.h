#pragma once

#include "data/EffectPolicies.h"
#include "enemies/Monster.h"
#include "engine/Tween.h"

// Wanders about and never minds the hero. Each blow shakes gold out of it; the first one that it survives makes it hurry,
// and a while later it is gone. What it has lost by then, the next one lacks, until one is killed.
class Enemy_GoldenGhoul : public Enemy_Melee {
public:
    void OnEnabled() override;
    void OnDisabled() override;
    void FrameTick(float deltaTime) override;
    using Enemy_Melee::HP;
    void HP(int value) override;
    void HPDecrease() override;
    bool SparesHero() const override { return true; }
    bool IsUnstoppable() const override { return true; }
    bool SharesHarm() const override { return false; }

    FIELD(float, survivalTime, 10);                  // s, after the first blow
    FIELD(Ref<Object>, exitTimerGauge, nullptr);     // runs out as the time does
    static inline int floorCount = 0;                // rooms since the last one: the more, the likelier the next

private:
    void Hurry();
    void ShowTime();                                 // from what is left of it, and leaves at its end
    void HideTime();
    Routine TimeOver();
    GoldenGhoulLifetime lifetime;
    RoutineHandle timeOver;
    bool isExpired = false;                          // while its room was left: it only waits to vanish
};
