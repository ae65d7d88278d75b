/*
 * Keeps running totals of combat events and a set of the projectiles in flight. Subscriptions made
 * in the constructor feed both; Snapshot joins them, and Dispose ends the subscriptions. A return
 * is matched to its spawn by family, variant and instance together.
 */
#include "framework/CombatEvents.h"

#include "engine/Error.h"

static bool IsKnown(CombatProjectileFamily family) { return Int(family) >= 0 && Int(family) < Count<CombatProjectileFamily>; }

std::size_t CombatRuntimeTracker::Hash::operator()(const Key& key) const {
    // The casts to unsigned make an overflow wrap. Family 1, variant 2 and instance 5 give 399
    // here, then 158406.
    auto hash = static_cast<std::uint32_t>(Int(key.family)) * 397u ^ static_cast<std::uint32_t>(key.variant);
    return hash * 397u ^ static_cast<std::uint32_t>(key.instance) ^ static_cast<std::uint32_t>(key.instance >> 32);
}

CombatRuntimeTracker::CombatRuntimeTracker(IEventBus* events) {
    if (!events) throw ArgumentNullError("events");
    activeProjectiles.reserve(2048);
    spawned = events->Subscribe<CombatProjectileSpawned>([this](const CombatProjectileSpawned& event) {
        if (!IsKnown(event.Family)) return;
        activeProjectiles.insert({event.Family, event.Variant, event.InstanceId});
        ++counts.SpawnedProjectiles;
    });
    returned = events->Subscribe<CombatProjectileReturned>([this](const CombatProjectileReturned& event) {
        if (!IsKnown(event.Family)) return;
        ++counts.ReturnedProjectiles;
        // A return without a live entry, such as a second one for the same projectile, counts as
        // returned and also as unmatched.
        if (!activeProjectiles.erase({event.Family, event.Variant, event.InstanceId})) ++counts.UnmatchedReturns;
    });
    damage = events->Subscribe<DamageNumberDisplayed>([this](const DamageNumberDisplayed&) { ++counts.DisplayedDamageNumbers; });
}

CombatRuntimeSnapshot CombatRuntimeTracker::Snapshot() const {
    CombatRuntimeSnapshot snapshot = counts;
    snapshot.ActiveProjectiles = static_cast<int>(activeProjectiles.size());
    return snapshot;
}

// The totals stay readable afterwards, while the active count drops to 0.
void CombatRuntimeTracker::Dispose() {
    for (Handle* subscription : {&damage, &returned, &spawned}) DisposeAndForget(*subscription);
    activeProjectiles.clear();
}
