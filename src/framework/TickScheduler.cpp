#include "framework/TickScheduler.h"

COMPONENT(TickScheduler);

constexpr double DeadCachePruneIntervalSeconds = 1;

template <class Tickable>
struct TickScheduler::Entry : IDisposable {
    explicit Entry(Tickable* tickable)
        : tickable(tickable), mortal(dynamic_cast<const Mortal*>(tickable)),
          component(dynamic_cast<const Component*>(mortal)), isMortal(mortal != nullptr) {}
    void Dispose() override { isActive = false; }
    bool IsAlive() const { return !isMortal || life; }
    bool IsRunnable() const { return IsAlive() && (!component || component->IsActiveAndEnabled()); }

    Tickable* tickable;
    const Mortal* mortal;
    const Component* component;
    bool isMortal;
    Ref<const Mortal> life = mortal;
    bool isActive = true, isListed = true;

    // Of low-frequency entries alone. Real time decides when one is due, scaled time is what it is told.
    float interval = 0, scaledElapsed = 0;
    double nextTickAt = 0, lastTickAt = 0;
};

// An address can serve again after its object has gone, an id cannot.
template <class Tickable>
static std::uint64_t KeyOf(Tickable* tickable) {
    if (auto mortal = dynamic_cast<const Mortal*>(tickable)) return mortal->Id() | std::uint64_t{1} << 63;
    return reinterpret_cast<std::uintptr_t>(tickable);
}

template <class Tickable>
std::shared_ptr<TickScheduler::Entry<Tickable>> TickScheduler::List<Tickable>::Join(Tickable* tickable) {
    if (!tickable) throw ArgumentNullError("tickable");
    auto& entry = known[KeyOf(tickable)];
    if (!entry) {
        running.push_back(entry = std::make_shared<Entry<Tickable>>(tickable));
        return entry;
    }
    entry->isActive = true;
    if (!std::exchange(entry->isListed, true)) running.push_back(entry);
    return entry;
}

template <class Tickable>
void TickScheduler::List<Tickable>::Pass(const char* name, auto&& call) {
    std::size_t count = running.size();
    for (std::size_t i = 0; i < count && i < running.size(); ++i) {  // a Clear inside the pass ends it
        Entry<Tickable>& entry = *running[i];
        if (!entry.isActive) continue;
        try {
            call(entry);
        } catch (...) {
            LogException(name);
        }
    }
}

template <class Tickable>
void TickScheduler::List<Tickable>::Compact() {
    std::erase_if(running, [this](auto& entry) {
        if (entry->isActive && entry->IsAlive()) return false;
        entry->isListed = false;
        if (!entry->IsAlive()) std::erase_if(known, [&](auto& pair) { return pair.second == entry; });
        return true;
    });
}

template <class Tickable>
void TickScheduler::List<Tickable>::PruneDead() {
    std::erase_if(known, [](auto& pair) { return !pair.second->IsAlive(); });
}

void TickScheduler::Initialize(std::shared_ptr<IGameClock> newClock) {
    if (!newClock) throw ArgumentNullError("clock");
    clock = std::move(newClock);
    lastFrameAt = clock->RealtimeSinceStartup();
}

void TickScheduler::EnsureClock() {
    if (!clock) Initialize(std::make_shared<EngineGameClock>());
}

Handle TickScheduler::Register(IFrameTickable* tickable) { return frame.Join(tickable); }
Handle TickScheduler::Register(IFixedTickable* tickable) { return fixed.Join(tickable); }

Handle TickScheduler::Register(ILowFrequencyTickable* tickable, float intervalSeconds, float initialDelaySeconds) {
    if (!tickable) throw ArgumentNullError("tickable");
    if (!(intervalSeconds > 0)) throw OutOfRangeError("intervalSeconds");
    EnsureClock();
    double now = clock->RealtimeSinceStartup();
    auto entry = lowFrequency.Join(tickable);
    entry->interval = intervalSeconds;
    entry->lastTickAt = now;
    entry->nextTickAt = now + std::max(0.0f, initialDelaySeconds);
    entry->scaledElapsed = 0;
    return entry;
}

void TickScheduler::Clear() {
    frame = {};
    fixed = {};
    lowFrequency = {};
}

void TickScheduler::OnTick() {
    EnsureClock();
    float delta = clock->DeltaTime();
    frame.Pass("frame tick", [&](auto& entry) { if (entry.IsRunnable()) entry.tickable->Tick(delta); });

    double now = clock->RealtimeSinceStartup();
    double previous = std::exchange(lastFrameAt, now);
    lowFrequency.Pass("low-frequency tick", [&](auto& entry) {
        if (delta <= 0) {  // paused: what was left until the next call is still left afterwards
            double credit = std::max(0.0, now - std::max(previous, entry.lastTickAt));
            entry.nextTickAt += credit;
            entry.lastTickAt += credit;
            return;
        }
        bool isRunnable = entry.IsRunnable();
        if (now < entry.nextTickAt) {
            if (isRunnable) entry.scaledElapsed += delta;
            return;
        }
        float elapsed = delta + std::exchange(entry.scaledElapsed, 0.0f);
        entry.nextTickAt = now + entry.interval;
        if (!isRunnable) return;
        entry.lastTickAt = now;
        entry.tickable->LowFrequencyTick(elapsed);
    });

    frame.Compact();
    lowFrequency.Compact();
    if (now < nextPruneAt) return;
    nextPruneAt = now + DeadCachePruneIntervalSeconds;
    frame.PruneDead();
    fixed.PruneDead();
    lowFrequency.PruneDead();
}

void TickScheduler::OnFixedTick() {
    EnsureClock();
    float delta = clock->FixedDeltaTime();
    fixed.Pass("fixed tick", [&](auto& entry) { if (entry.IsRunnable()) entry.tickable->FixedTick(delta); });
    fixed.Compact();
}
