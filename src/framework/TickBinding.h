#pragma once

#include "framework/TickScheduler.h"

// How game behaviours get their ticks. Each keeps the handle from when it is enabled until it is disabled:
//
//     void Door::OnEnabled() { tick = TickBinding::EachFrame(*this); }
//     void Door::OnDisabled() { DisposeAndForget(tick); }
//
// The ticks come from the scheduler of the current game session. Without a session a routine of the behaviour's own
// does the same work at the same rate.
class TickBinding {
public:
    // None without a session.
    static Handle RegisterFrame(IFrameTickable* tickable);
    static Handle RegisterFixed(IFixedTickable* tickable);
    static Handle RegisterLowFrequency(ILowFrequencyTickable* tickable, float intervalSeconds, float initialDelaySeconds);

    template <class T> static Handle EachFrame(T& behaviour) { return EachFrame(behaviour, &behaviour); }
    template <class T> static Handle EachFixedStep(T& behaviour) { return EachFixedStep(behaviour, &behaviour); }
    template <class T> static Handle Every(float seconds, T& behaviour, float firstDelay = 0) {
        return Every(seconds, firstDelay, behaviour, &behaviour);
    }

private:
    static Handle EachFrame(Component& owner, IFrameTickable* tickable);
    static Handle EachFixedStep(Component& owner, IFixedTickable* tickable);
    static Handle Every(float seconds, float firstDelay, Component& owner, ILowFrequencyTickable* tickable);
};
