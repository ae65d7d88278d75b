#pragma once

#include "composition/Managers.h"
#include "data/AlterTypes.h"
#include "data/BuffTypes.h"
#include "data/EffectTypes.h"
#include "data/ItemTypes.h"
#include "data/MapTypes.h"
#include "data/MonsterTypes.h"
#include "framework/GameSession.h"

class Enemy;
class Item;
class Map;

// Where everything comes from that comes and goes: monsters, shots, effects, boxes, items, icons, numbers. Each kind has
// a template of its name ("Enemies/Slime", "Particles/Nova"); copies are kept by the session's pools.
//
// A pop gives an active, wired copy, or none. Push gives it back; PushAll takes back all that are out; DestoryPool lets
// one go for good, to somebody else.
class ObjectPoolManager : public Singleton<ObjectPoolManager> {
public:
    ObjectPoolManager();
    void OnCreated() override;
    void OnDisabled() override;
    void OnDestroyed() override;

    // ---- Fights (ObjectPoolManager_Combat.cpp) ----
    Ref<Object> PopFromPool(SpawnEnemyType type, Vec2 position, Object* parent = nullptr);
    Ref<Object> PopFromPoolEnemyBoss(SpawnEnemyBossType type, Vec2 position, Object* parent = nullptr);
    Ref<Object> PopFromPool(Projectiles kind, Vec2 position);
    Ref<Object> PopFromPool(EnemyProjectiles kind, Vec2 position);
    Ref<Object> PopFromPool(TrapProjectiles kind, Vec2 position);
    Ref<Object> PopFromPool(Particles kind, Vec2 position);
    Ref<Object> PopFromPool(Alter kind, Vec2 position);
    Ref<Object> PopFromPool(BoxType type, Vec2 position);
    void PushToPool(Ref<Object> instance);                 // of any kind
    bool TryReturnOwnedInstance(Ref<Object> instance);     // false when it is not from a pool
    bool ReleaseBox(Ref<Object> instance);
    int ReturnInactiveCombatEnemies();

    // ---- The world (ObjectPoolManager_World.cpp) ----
    Ref<Item> SpawnItem(Vec2 worldPosition, Object* parent, ItemType itemType, int itemValue, Particles layParticle = Particles::Total);
    Ref<Object> PopFromPoolItem(Vec2 position);            // inactive until the item has its icon
    void ActivateConfiguredItem(Item& item);
    Ref<Object> PopFromPoolDamagetext(Vec2 position, int damage, DamageTarget target);
    Ref<Object> PopFromPoolCampFire(Vec2 position, Ref<Map> owningMap);
    Ref<Object> PopFromPoolSummonEnemy(SpawnEnemyType type, Vec2 position, Object* parent);
    Ref<Object> PopFromPoolSummonEnemyBoss(SpawnEnemyBossType type, Vec2 position, Object* parent);
    bool HasPendingSummonEnemyMarkers() const;
    bool HasPendingSummonEnemyMarkerForCurrentMap() const;
    Ref<Object> PopFromPoolSwamp(Vec2 position, Object* parent);
    Ref<Object> PopFromPoolSoul(Vec2 position);
    Ref<Object> PopFromPoolVideoTape(Vec2 position);
    Ref<Object> PopFromPoolSecondShadow(Vec2 position);
    Ref<Object> PopFromPoolSynergyIcon(Vec2 position);
    Ref<Object> PopFromPoolAlterEffect(Vec2 position);
    Ref<Object> PopFromPoolAlterOffEffect(Vec2 position);
    Ref<Object> PopFromPoolBuffDebuffIcon(Vec2 position);
    Ref<Object> PopFromPoolBuffDebuffResultIcon(Vec2 position);
    Ref<Object> PopFromPoolInventorySlot(Vec2 position);
    Ref<Object> PopFromPoolAlterBookBanSlot(Vec2 position);
    Ref<Object> PopFromPoolMonsterBookSlot(Vec2 position, Object* parent);
    Ref<Object> CreateAttachEffect(PlayerAttachEffect kind, Object* parent, Vec2 position);
    void ReleaseAttachEffect(Ref<Object> effect);

    // ---- Sweeps at a room change (ObjectPoolManager.cpp) ----
    void PushAll();                                        // what flies and shines; the room keeps its own
    void PushAllMapObjects(Ref<Map> retainedMap = nullptr);  // whose camp fires stay

    template <class E>
    void PublishGameEvent(const E& event) { if (auto events = Events()) events->Publish(event); }

private:
    IEventBus* Events() const;
    // The owner of this class adds what its source files need below.
};
