#pragma once

#include <unordered_map>

#include "engine/Component.h"
#include "framework/Disposable.h"
#include "framework/GameClock.h"

class IFrameTickable {
public:
    virtual void Tick(float deltaTime) = 0;
protected:
    ~IFrameTickable() = default;
};

class IFixedTickable {
public:
    virtual void FixedTick(float fixedDeltaTime) = 0;
protected:
    ~IFixedTickable() = default;
};

class ILowFrequencyTickable {
public:
    virtual void LowFrequencyTick(float elapsedTime) = 0;  // scaled seconds since the last call
protected:
    ~ILowFrequencyTickable() = default;
};

class ITickScheduler {
public:
    virtual ~ITickScheduler() = default;
    virtual Handle Register(IFrameTickable* tickable) = 0;
    virtual Handle Register(IFixedTickable* tickable) = 0;
    virtual Handle Register(ILowFrequencyTickable* tickable, float intervalSeconds, float initialDelaySeconds) = 0;
    virtual void Clear() = 0;
};

// Calls, in the order in which they joined, everything that works each frame, each fixed step, or now and then.
//
// What joins during a pass is called from the next one on; what leaves is not called any more. An error ends one call
// only. Whoever joins again before its place was cleared keeps that place. A disabled component is passed over.
class TickScheduler : public Component, public ITickScheduler {
public:
    void Initialize(std::shared_ptr<IGameClock> clock);
    Handle Register(IFrameTickable* tickable) override;
    Handle Register(IFixedTickable* tickable) override;
    Handle Register(ILowFrequencyTickable* tickable, float intervalSeconds, float initialDelaySeconds) override;
    void Clear() override;

    void OnTick() override;
    void OnFixedTick() override;

    template <class Tickable> struct Entry;
    template <class Tickable> struct List {
        void Pass(const char* name, auto&& call);
        void Compact();     // drops who left or is gone
        void PruneDead();
        std::shared_ptr<Entry<Tickable>> Join(Tickable* tickable);
        std::vector<std::shared_ptr<Entry<Tickable>>> running;
        std::unordered_map<std::uint64_t, std::shared_ptr<Entry<Tickable>>> known;  // also who left, to join again
    };

private:
    void EnsureClock();
    List<IFrameTickable> frame;
    List<IFixedTickable> fixed;
    List<ILowFrequencyTickable> lowFrequency;
    std::shared_ptr<IGameClock> clock;
    double lastFrameAt = 0, nextPruneAt = 0;
};
