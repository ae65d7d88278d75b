/*
 * Defines the events that report projectiles and damage numbers, and a tracker that sums them up.
 * The event structs travel over an IEventBus; the tracker listens there and hands out its state as
 * a plain snapshot that can be compared.
 */
#pragma once

#include <cstdint>
#include <unordered_set>

#include "engine/Enum.h"
#include "engine/Math.h"
#include "framework/EventBus.h"

// Declared with its underlying type, so that DamageNumberDisplayed can hold one by value without
// the enumerators.
enum class DamageTarget : int;

ENUM(CombatProjectileFamily, Player, Enemy, Trap, Javelin);

struct CombatProjectileSpawned {
    CombatProjectileFamily Family;
    int Variant;  // the kind within its family's pools
    std::uint64_t InstanceId;
    Vec2 Position;
};

struct CombatProjectileReturned {
    CombatProjectileFamily Family;
    int Variant;
    std::uint64_t InstanceId;
};

struct DamageNumberDisplayed {
    int Amount;
    DamageTarget TargetKind;
    Vec2 Position;
};

struct CombatRuntimeSnapshot {
    int ActiveProjectiles = 0, SpawnedProjectiles = 0, ReturnedProjectiles = 0, UnmatchedReturns = 0, DisplayedDamageNumbers = 0;
    bool operator==(const CombatRuntimeSnapshot&) const = default;
};

// Counts a session's projectiles and damage numbers.
class CombatRuntimeTracker : public IDisposable {
public:
    explicit CombatRuntimeTracker(IEventBus* events);
    CombatRuntimeSnapshot Snapshot() const;
    void Dispose() override;

private:
    struct Key {
        CombatProjectileFamily family;
        int variant;
        std::uint64_t instance;
        bool operator==(const Key&) const = default;
    };
    struct Hash { std::size_t operator()(const Key& key) const; };
    std::unordered_set<Key, Hash> activeProjectiles;
    // Their handlers hold this tracker's address, so Dispose must come before the tracker is
    // destroyed.
    Handle spawned, returned, damage;
    // ActiveProjectiles stays 0 in here; Snapshot fills it in on its copy.
    CombatRuntimeSnapshot counts;
};
