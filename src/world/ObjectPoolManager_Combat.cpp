#include "characters/Projectile.h"
#include "data/MonsterTypes.h"
#include "data/OfferTypes.h"
#include "enemies/Enemy.h"
#include "enemies/EnemyAttack.h"
#include "engine/Random.h"
#include "framework/CombatEvents.h"
#include "world/ObjectPoolManager.h"
#include "world/VisualBehaviours.h"

Ref<Object> ObjectPoolManager::PopFresh(PoolCategory category, std::string_view name, int kind, const Place& place) {
    Ref<Object> instance = RentInactive(category, name, kind, place);
    if (!instance) return nullptr;
    if (auto enemy = instance->Find<Enemy>()) enemy->PrepareForFreshRent();
    Activate(*instance);
    return instance;
}

template <class E>
Ref<Object> ObjectPoolManager::PopKind(PoolCategory category, E kind, const Place& place) { return PopFresh(category, Name(kind), Int(kind), place); }

Ref<Object> ObjectPoolManager::PopFromPool(SpawnEnemyType type, Vec2 position, Object* parent) {
    return PopKind(PoolCategory::Enemy, type, {position, parent, 1, true});
}

Ref<Object> ObjectPoolManager::PopFromPoolEnemyBoss(SpawnEnemyBossType type, Vec2 position, Object* parent) {
    return PopKind(PoolCategory::EnemyBoss, type, {position, parent, 1, true});
}

Ref<Object> ObjectPoolManager::PopFromPoolBabySlime(std::string_view name, Vec2 position, Object* parent) {
    return PopFresh(PoolCategory::BabySlime, name, 0, {position, parent, 1, true});
}

void ObjectPoolManager::RecycleDisabledBabySlime(Ref<Object> monster) {
    const bool isOut = std::ranges::find(OutOf(PoolCategory::BabySlime), monster, &Out::instance) != OutOf(PoolCategory::BabySlime).end();
    if (isOut && IsActiveAndEnabled()) Start(TakeBack(monster, Rental(monster)));
}

// Not at once: it is still being switched off.
Routine ObjectPoolManager::TakeBack(Ref<Object> instance, int rental) {
    co_await NextFrame;
    if (instance && rental == Rental(instance) && !instance->ActiveSelf()) PushToPool(instance);
}

// None, too, when enough of its kind are seen.
Ref<Object> ObjectPoolManager::PopFromPool(Particles kind, Vec2 position) {
    const auto limit = PartOf<ParticleSystemAutoDestroy>(TemplateOf(PoolCategory::Particle, Name(kind)));
    auto isSeen = [kind](const Out& used) { return used.kind == Int(kind) && used.instance; };
    const bool isCrowded = limit && limit->most > 0 && std::ranges::count_if(OutOf(PoolCategory::Particle), isSeen) >= limit->most;
    return isCrowded ? nullptr : PopKind(PoolCategory::Particle, kind, {position});
}
Ref<Object> ObjectPoolManager::PopFromPool(Alter kind, Vec2 position) { return PopKind(PoolCategory::Alter, kind, {position}); }

// One of the looks that the kind has: "Box_Bronze", "Box_Bronze_1", ...
Ref<Object> ObjectPoolManager::PopFromPool(BoxType type, Vec2 position) {
    std::string name(Name(type));
    int looks = 1;
    while (Assets::Exists("Boxes/" + name + "_" + std::to_string(looks))) ++looks;
    if (int look = Random::Range(0, looks)) name += "_" + std::to_string(look);
    Ref<Object> box = RentInactive(PoolCategory::Box, name, Int(type), {position});
    if (box) Activate(*box);
    return box;
}

// ---- Shots ----

static CombatProjectileFamily FamilyOf(PoolCategory category) {
    using enum PoolCategory;
    return category == PlayerProjectile  ? CombatProjectileFamily::Player
           : category == EnemyProjectile ? CombatProjectileFamily::Enemy
           : category == TrapProjectile  ? CombatProjectileFamily::Trap
                                         : CombatProjectileFamily::Javelin;
}

static bool IsShot(PoolCategory category) { return category >= PoolCategory::PlayerProjectile && category <= PoolCategory::JavelinSpear; }

void ObjectPoolManager::NoteSpawned(PoolCategory category, int kind, const Object& shot) {
    if (IsShot(category)) PublishGameEvent(CombatProjectileSpawned{FamilyOf(category), kind, shot.Id(), shot.Position()});
}

void ObjectPoolManager::PublishReturned(PoolCategory category, const Out& returned) {
    if (IsShot(category)) PublishGameEvent(CombatProjectileReturned{FamilyOf(category), returned.kind, returned.instance.Id()});
}

Ref<Object> ObjectPoolManager::PopFromPool(Projectiles kind, Vec2 position) {
    Ref<Object> shot = RentInactive(PoolCategory::PlayerProjectile, Name(kind), Int(kind), {position});
    if (!shot) return nullptr;
    if (auto projectile = shot->Find<Projectile>()) projectile->PrepareForPoolRental(kind);
    Activate(*shot);
    NoteSpawned(PoolCategory::PlayerProjectile, Int(kind), *shot);
    return shot;
}

Ref<Object> ObjectPoolManager::PopFromPool(EnemyProjectiles kind, Vec2 position) {
    Ref<Object> shot = PopKind(PoolCategory::EnemyProjectile, kind, {position});
    if (shot) NoteSpawned(PoolCategory::EnemyProjectile, Int(kind), *shot);
    return shot;
}

Ref<Object> ObjectPoolManager::PopFromPool(TrapProjectiles kind, Vec2 position) {
    Ref<Object> shot = PopKind(PoolCategory::TrapProjectile, kind, {position});
    if (shot) NoteSpawned(PoolCategory::TrapProjectile, Int(kind), *shot);
    return shot;
}

// ---- Monsters that have left by themselves ----

int ObjectPoolManager::ReturnInactiveCombatEnemies() {
    int count = 0;
    for (PoolCategory category : {PoolCategory::Enemy, PoolCategory::EnemyBoss, PoolCategory::BabySlime})
        for (const Out& monster : std::vector(OutOf(category)))
            if (monster.instance && !monster.instance->ActiveSelf()) count += TryReturnOwnedInstance(monster.instance);
    return count;
}
