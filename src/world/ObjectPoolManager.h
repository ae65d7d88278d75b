#pragma once

#include "data/BuffTypes.h"
#include "data/EffectTypes.h"
#include "data/MapTypes.h"
#include "framework/GameSession.h"
#include "framework/Managers.h"

enum class Alter : int;
enum class ItemType : int;
enum class SpawnEnemyBossType : int;
enum class SpawnEnemyType : int;
class Item;
class Map;

// Where everything comes from that comes and goes: monsters, shots, effects, boxes, items, icons, numbers. Each kind has
// a template of its name ("Enemies/Slime", "Particles/Nova", "Pooled/Item"); copies are kept by the session's pools.
//
// A pop gives an active copy, or none when the kind has no template. PushToPool takes back any of them, whatever kind it
// is; what lies on a cell leaves it then.
class ObjectPoolManager : public Singleton<ObjectPoolManager> {
public:
    ObjectPoolManager();
    void OnCreated() override;
    void OnDestroyed() override;

    void PushToPool(Ref<Object> instance) { TryReturnOwnedInstance(instance); }
    bool TryReturnOwnedInstance(Ref<Object> instance);     // false when it is not from here
    int Rental(const Ref<Object>& instance) const { return pools->Rental(instance); }  // see Rented

    int CountOut(PoolCategory category) const { return static_cast<int>(out[static_cast<std::size_t>(category)].size()); }

    // Lends a copy whose part `T` is filled before it is switched on, since until then no routine of its can start:
    //     services.ObjectPools->Launch<JavelinSpear>(JavelinSpearType::JavelinSpear, place, [&](JavelinSpear& spear) { ... });
    // None without a template, or when the copy has no such part.
    template <class T, class Kind, class Fill>
    Ref<T> Launch(Kind kind, Vec2 place, const Fill& fill) {
        constexpr PoolCategory category = CategoryOf(Kind{});
        const Ref<Object> copy = RentInactive(category, Name(kind), Int(kind), {place});
        const Ref<T> part = PartOf<T>(copy);
        if (!part) return PushToPool(copy), nullptr;
        fill(*part);
        Activate(*copy);
        NoteSpawned(category, Int(kind), *copy);
        return part;
    }

    // ---- Fights (ObjectPoolManager_Combat.cpp). With a parent, the position is the world's. ----
    Ref<Object> PopFromPool(SpawnEnemyType type, Vec2 position, Object* parent = nullptr);
    Ref<Object> PopFromPoolEnemyBoss(SpawnEnemyBossType type, Vec2 position, Object* parent = nullptr);
    Ref<Object> PopFromPoolBabySlime(std::string_view name, Vec2 position, Object* parent);  // of a monster's template
    void RecycleDisabledBabySlime(Ref<Object> monster);    // a frame later; others stay out until the room is left
    Ref<Object> PopFromPool(Projectiles kind, Vec2 position);
    Ref<Object> PopFromPool(EnemyProjectiles kind, Vec2 position);
    Ref<Object> PopFromPool(TrapProjectiles kind, Vec2 position);
    Ref<Object> PopFromPool(Particles kind, Vec2 position);
    Ref<Object> PopFromPool(Alter kind, Vec2 position);
    Ref<Object> PopFromPool(BoxType type, Vec2 position);
    int ReturnInactiveCombatEnemies();                     // those that were switched off by themselves

    // ---- The world (ObjectPoolManager_World.cpp) ----
    Ref<Item> SpawnItem(Vec2 worldPosition, Object* parent, ItemType itemType, int itemValue, Particles layParticle = Particles::Total);
    Ref<Object> PopFromPoolDamagetext(Vec2 position, int damage, DamageTarget target);
    Ref<Object> PopFromPoolCampFire(Vec2 position, Ref<Map> owningMap);
    Ref<Object> PopFromPoolSummonEnemy(SpawnEnemyType type, Vec2 position, Object* parent);
    Ref<Object> PopFromPoolSummonEnemyBoss(SpawnEnemyBossType type, Vec2 position, Object* parent);
    bool HasPendingSummonEnemyMarkers() const { return HasPendingSummonEnemyMarkerForCurrentMap(); }
    bool HasPendingSummonEnemyMarkerForCurrentMap() const;
    Ref<Object> PopFromPoolSwamp(Vec2 position, Object* parent) { return Pop(PoolCategory::Swamp, position, parent); }
    Ref<Object> PopFromPoolSoul(Vec2 position) { return Pop(PoolCategory::Soul, position); }
    Ref<Object> PopFromPoolVideoTape(Vec2 position) { return Pop(PoolCategory::VideoTape, position); }
    Ref<Object> PopFromPoolSecondShadow(Vec2 position) { return Pop(PoolCategory::SecondShadow, position); }
    Ref<Object> PopFromPoolDungeonMasterClone(Vec2 position) { return Pop(PoolCategory::DungeonMasterClone, position); }
    Ref<Object> CreateAttachEffect(PlayerAttachEffect kind, Object* parent, Vec2 position);
    void ReleaseAttachEffect(Ref<Object> effect) { PushToPool(effect); }

    // ---- Sweeps ----
    void PushAll(PoolCategory category);
    void PushAll();                                        // shots and effects; the room keeps its own
    void PushAllMapObjects(Ref<Map> retainedMap = nullptr);  // whose camp fires stay; loot and boxes stay in all rooms
    void Keep(const Ref<Object>& monster);                 // it belongs to its room, and goes with that

    template <class E>
    void PublishGameEvent(const E& event) { if (events) events->Publish(event); }

private:
    static constexpr PoolCategory CategoryOf(Projectiles) { return PoolCategory::PlayerProjectile; }
    static constexpr PoolCategory CategoryOf(JavelinSpearType) { return PoolCategory::JavelinSpear; }
    static constexpr PoolCategory CategoryOf(EnemyProjectiles) { return PoolCategory::EnemyProjectile; }
    static constexpr PoolCategory CategoryOf(Particles) { return PoolCategory::Particle; }
    struct Out {                                           // a copy that is in use
        Ref<Object> instance;
        int kind;                                          // within its category
    };
    struct Place { Vec2 position; Object* parent = nullptr; float scale = 1; bool isWorld = false; };

    std::vector<Out>& OutOf(PoolCategory category) { return out[static_cast<std::size_t>(category)]; }
    Object* TemplateOf(PoolCategory category, std::string_view name);
    Ref<Object> RentInactive(PoolCategory category, std::string_view name, int kind, const Place& place);
    void Activate(Object& instance);
    Ref<Object> PopFresh(PoolCategory category, std::string_view name, int kind, const Place& place);
    template <class E>
    Ref<Object> PopKind(PoolCategory category, E kind, const Place& place);
    Ref<Object> Pop(PoolCategory category, Vec2 position, Object* parent = nullptr);
    Ref<Object> PopSummonEnemy(Vec2 position, Object* parent, SpawnEnemyType type, SpawnEnemyBossType boss, bool isBoss);
    void LeaveCell(Object& instance) const;
    Routine TakeBack(Ref<Object> instance, int rental);
    void NoteSpawned(PoolCategory category, int kind, const Object& shot);  // shots only
    void PublishReturned(PoolCategory category, const Out& returned);

    std::array<std::vector<Out>, Count<PoolCategory>> out;
    std::unordered_map<std::string, Ref<Object>> templates;  // none: there is no file
    Ref<PoolService> pools;
    std::shared_ptr<const PoolRuntimeSettings> settings;
    std::shared_ptr<IEventBus> events;
};
