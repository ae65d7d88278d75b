/*
 * Works out the limits a pool runs with: configured ones by category, brought into range, or
 * built-in ones where nothing is configured.
 */
#include "framework/PoolSettings.h"

#include <algorithm>

PoolPolicy PoolPolicy::Sanitized() const {
    PoolPolicy policy = *this;
    policy.InitialCapacity = std::max(0, InitialCapacity);
    policy.MaximumRetained = std::max(0, MaximumRetained);
    // At least 1, since Rent makes one copy itself and asks Prewarm for the size minus 1.
    policy.ExpansionSize = std::max(1, ExpansionSize);
    return policy;
}

PoolPolicy PoolRuntimeSettings::GetPolicy(PoolCategory category) const {
    // Answered before the list is searched, so an entry for Default in that list has no effect.
    if (category == PoolCategory::Default) return _defaultPolicy.Sanitized();
    // The first entry wins when a category is listed twice.
    auto found = std::ranges::find(_categoryPolicies, category, &PoolCategoryPolicy::Category);
    return found == _categoryPolicies.end() ? GetFallbackPolicy(category) : found->Policy.Sanitized();
}

PoolPolicy PoolRuntimeSettings::GetFallbackPolicy(PoolCategory category) {
    PoolPolicy policy;
    policy.MaximumRetained = [&] {
        using enum PoolCategory;
        switch (category) {
        case DungeonMasterClone: return 2;
        case EnemyBoss: case VideoTape: case SecondShadow: return 4;
        case Alter: case CampFire: case PlayerAttachEffect: return 8;
        case Box: return 12;
        case TrapProjectile: case JavelinSpear: case BabySlime: return 16;
        case SummonEnemy: return 20;
        case Enemy: return 24;
        case Particle: case DamageText: case Swamp: return 64;
        default: return 32;
        }
    }();
    // Equal to the maximum retained above, so Prewarm has room for both.
    if (category == PoolCategory::DungeonMasterClone) policy.InitialCapacity = 2;
    return policy;
}
