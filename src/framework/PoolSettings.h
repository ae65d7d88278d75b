#pragma once

#include "engine/Fields.h"

ENUM(PoolCategory, Default, Enemy, EnemyBoss, PlayerProjectile, EnemyProjectile, TrapProjectile, JavelinSpear, Particle,
     Alter, Box, Item, Soul, DamageText, BabySlime, SummonEnemy, CampFire, Swamp, VideoTape, SecondShadow,
     PlayerAttachEffect, DungeonMasterClone);

// How many idle copies of a template are kept, and how the pool grows.
struct PoolPolicy {
    FIELD(int, InitialCapacity, 0);   // idle copies made in advance
    FIELD(int, MaximumRetained, 32);  // a copy returned beyond it is destroyed
    FIELD(int, ExpansionSize, 1);     // copies made when none is idle
    FIELD(bool, AllowExpansion, true);

    PoolPolicy Sanitized() const;
};

struct PoolCategoryPolicy {
    FIELD(PoolCategory, Category);
    FIELD(PoolPolicy, Policy, {});
};

struct PoolRuntimeSettings {
    FIELD(PoolPolicy, _defaultPolicy, {});
    FIELD(std::vector<PoolCategoryPolicy>, _categoryPolicies, {});
    FIELD(bool, DestroyActiveOnSessionTrim, true);

    PoolPolicy GetPolicy(PoolCategory category) const;
    static PoolPolicy GetFallbackPolicy(PoolCategory category);
    static PoolPolicy ResolvePolicy(const PoolRuntimeSettings* settings, PoolCategory category) {
        return settings ? settings->GetPolicy(category) : GetFallbackPolicy(category);
    }
};
