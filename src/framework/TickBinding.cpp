#include "framework/TickBinding.h"

#include "engine/Clock.h"
#include "framework/PelkorBootstrap.h"

static Ref<TickScheduler> CurrentTicks() {
    auto bootstrap = PelkorBootstrap::CompatibilityCurrent();
    return bootstrap && bootstrap->SessionContext() ? bootstrap->SessionContext()->Ticks : nullptr;
}

Handle TickBinding::RegisterFrame(IFrameTickable* tickable) {
    auto ticks = CurrentTicks();
    return ticks ? ticks->Register(tickable) : nullptr;
}
Handle TickBinding::RegisterFixed(IFixedTickable* tickable) {
    auto ticks = CurrentTicks();
    return ticks ? ticks->Register(tickable) : nullptr;
}
Handle TickBinding::RegisterLowFrequency(ILowFrequencyTickable* tickable, float intervalSeconds, float initialDelaySeconds) {
    auto ticks = CurrentTicks();
    return ticks ? ticks->Register(tickable, intervalSeconds, initialDelaySeconds) : nullptr;
}

namespace {

struct OwnRoutine : IDisposable {
    explicit OwnRoutine(RoutineHandle routine) : routine(routine) {}
    void Dispose() override { routine.Stop(); }
    RoutineHandle routine;
};

// A tick that fails is called again next time, as by the scheduler.
void Guarded(const Component& owner, auto tick) {
    try {
        tick();
    } catch (...) {
        LogException(owner.ThisObject().name);
    }
}

Routine FrameLoop(Ref<Component> owner, IFrameTickable* tickable) {
    while (co_await NextFrame, owner && owner->IsActiveAndEnabled())
        Guarded(*owner, [&] { tickable->Tick(Clock::delta); });
}
Routine FixedLoop(Ref<Component> owner, IFixedTickable* tickable) {
    while (co_await FixedStep, owner && owner->IsActiveAndEnabled())
        Guarded(*owner, [&] { tickable->FixedTick(Clock::fixedDelta); });
}
Routine SlowLoop(Ref<Component> owner, ILowFrequencyTickable* tickable, float seconds, float firstDelay) {
    co_await Seconds(firstDelay);
    while (owner && owner->IsActiveAndEnabled()) {
        Guarded(*owner, [&] { tickable->LowFrequencyTick(seconds); });
        co_await Seconds(seconds);
    }
}

}  // namespace

Handle TickBinding::EachFrame(Component& owner, IFrameTickable* tickable) {
    if (Handle handle = RegisterFrame(tickable)) return handle;
    return std::make_shared<OwnRoutine>(owner.Start(FrameLoop(&owner, tickable)));
}
Handle TickBinding::EachFixedStep(Component& owner, IFixedTickable* tickable) {
    if (Handle handle = RegisterFixed(tickable)) return handle;
    return std::make_shared<OwnRoutine>(owner.Start(FixedLoop(&owner, tickable)));
}
Handle TickBinding::Every(float seconds, float firstDelay, Component& owner, ILowFrequencyTickable* tickable) {
    if (Handle handle = RegisterLowFrequency(tickable, seconds, firstDelay)) return handle;
    return std::make_shared<OwnRoutine>(owner.Start(SlowLoop(&owner, tickable, seconds, firstDelay)));
}
