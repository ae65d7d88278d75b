#include "world/ObjectPoolManager.h"

#include "dungeon/GridManager.h"
#include "dungeon/Tile.h"
#include "engine/Asset.h"
#include "engine/Tween.h"
#include "framework/Logger.h"
#include "framework/PelkorBootstrap.h"
#include "world/CampFire.h"

COMPONENT(ObjectPoolManager);

ObjectPoolManager::ObjectPoolManager() = default;

void ObjectPoolManager::OnCreated() {
    Singleton::OnCreated();
    auto bootstrap = PelkorBootstrap::CompatibilityCurrent();
    if (auto session = bootstrap ? bootstrap->SessionContext() : nullptr) {
        pools = session->Pools;
        settings = session->PoolSettings;
        events = session->Events;
    } else {
        pools = &ThisObject().Add<PoolService>();
    }
}

void ObjectPoolManager::OnDestroyed() {
    if (!pools) return;
    for (auto& [key, original] : templates)
        if (original) pools->Release(*original, true);
}

// ---- Renting ----

static const char* FolderOf(PoolCategory category) {
    using enum PoolCategory;
    switch (category) {
    case Enemy: case BabySlime: return "Enemies/";
    case EnemyBoss: return "Bosses/";
    case PlayerProjectile: case EnemyProjectile: case TrapProjectile: case JavelinSpear: return "Projectiles/";
    case Particle: return "Particles/";
    case Alter: return "Dungeon/";
    case Box: return "Boxes/";
    default: return "Pooled/";
    }
}

Object* ObjectPoolManager::TemplateOf(PoolCategory category, std::string_view name) {
    static std::string key;  // kept, since this is asked for each spark
    key.assign(FolderOf(category)).append(name);
    auto [entry, isNew] = templates.try_emplace(key);
    if (isNew && Assets::Exists(key)) {
        entry->second = &Assets::Template(key);
        pools->Configure(*entry->second, PoolRuntimeSettings::ResolvePolicy(settings.get(), category));
    } else if (isNew) {
        Logger::Warning("no template " + key, "ObjectPoolManager");
    }
    return entry->second ? &*entry->second : nullptr;
}

Ref<Object> ObjectPoolManager::RentInactive(PoolCategory category, std::string_view name, int kind, const Place& place) {
    Object* original = TemplateOf(category, name);
    if (!original) return nullptr;
    Ref<Object> instance = pools->RentLocalInactive(original, {place.position, original->LocalRotation(), {place.scale, place.scale}}, place.parent);
    if (!instance) return nullptr;
    if (place.isWorld) instance->Position(place.position);
    OutOf(category).push_back({instance, kind});
    return instance;
}

void ObjectPoolManager::Activate(Object& instance) { pools->ActivateRented(instance); }

Ref<Object> ObjectPoolManager::Pop(PoolCategory category, Vec2 position, Object* parent) {
    Ref<Object> instance = RentInactive(category, Name(category), 0, {position, parent, 1, true});
    if (instance) Activate(*instance);
    return instance;
}

// ---- Returning ----

bool ObjectPoolManager::TryReturnOwnedInstance(Ref<Object> instance) {
    if (!instance || !pools->Owns(instance)) return false;
    LeaveCell(*instance);
    Tweens::Kill(*instance);
    for (PoolCategory category : All<PoolCategory>()) {
        auto& used = OutOf(category);
        auto found = std::ranges::find(used, instance, &Out::instance);
        if (found == used.end()) continue;
        const Out returned = *found;
        used.erase(found);
        if (category == PoolCategory::CampFire) instance->Find<CampFire>()->PrepareForPoolReturn();
        if (pools->TryDespawn(instance)) PublishReturned(category, returned);
        return true;
    }
    return pools->TryDespawn(instance);
}

// A box or swamp that goes must not block, or slow, whoever comes there later.
void ObjectPoolManager::LeaveCell(Object& instance) const {
    Ref<Map> room = instance.FindAbove<Map>();
    if (!room) room = services.Grid->curMap;
    const Vec2 position = instance.Position();
    NodeRef node = room ? room->At(static_cast<int>(std::floor(position.x + 0.5f)), static_cast<int>(std::floor(position.y + 0.5f))) : nullptr;
    if (!node) return;
    if (node->tile->triggerObj == Ref(&instance)) node->tile->SetTrigger(TileTrigger::Empty, nullptr);
    if (node->tile->floorObj == Ref(&instance)) {
        node->tile->TileType = TileType::Floor;
        node->tile->floorObj = nullptr;
    }
}

// ---- Sweeps ----

void ObjectPoolManager::PushAll(PoolCategory category) {
    for (const Out& used : std::vector(OutOf(category))) PushToPool(used.instance);
    std::erase_if(OutOf(category), [](const Out& used) { return !used.instance; });
}

void ObjectPoolManager::PushAll() {
    using enum PoolCategory;
    for (PoolCategory category : {PlayerProjectile, EnemyProjectile, TrapProjectile, JavelinSpear, Particle}) PushAll(category);
}

void ObjectPoolManager::PushAllMapObjects(Ref<Map> retainedMap) {
    using enum PoolCategory;
    PushAll();
    for (PoolCategory category : {Enemy, EnemyBoss, BabySlime, Alter}) PushAll(category);
    for (const Out& fire : std::vector(OutOf(CampFire))) {
        auto campFire = fire.instance ? fire.instance->Find<::CampFire>() : nullptr;
        if (!campFire || !retainedMap || !campFire->IsOwnedBy(*retainedMap)) PushToPool(fire.instance);
    }
    for (PoolCategory category : {SummonEnemy, Swamp, DamageText, VideoTape, SecondShadow}) PushAll(category);
}

void ObjectPoolManager::Keep(const Ref<Object>& monster) {
    for (PoolCategory category : {PoolCategory::Enemy, PoolCategory::BabySlime})
        std::erase_if(OutOf(category), [&](const Out& used) { return used.instance == monster; });
}
