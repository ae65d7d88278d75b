#include "data/MonsterTypes.h"
#include "dungeon/GridManager.h"
#include "enemies/SummonEnemy.h"
#include "engine/Tween.h"
#include "framework/CombatEvents.h"
#include "world/CampFire.h"
#include "world/DamageText.h"
#include "world/Item.h"
#include "world/ObjectPoolManager.h"

Ref<Item> ObjectPoolManager::SpawnItem(Vec2 worldPosition, Object* parent, ItemType itemType, int itemValue, Particles layParticle) {
    Ref<Object> instance = RentInactive(PoolCategory::Item, "Item", 0, {worldPosition, parent, 1, true});
    Ref<Item> item = instance ? instance->Find<Item>() : nullptr;
    if (!item) return nullptr;
    item->itemType = itemType;
    item->itemValue = itemValue;
    item->beam = layParticle;
    item->once = nullptr;
    item->ItemIconSet();
    Activate(*instance);
    return item;
}

Ref<Object> ObjectPoolManager::PopFromPoolDamagetext(Vec2 position, int damage, DamageTarget target) {
    if (target != DamageTarget::gold) PublishGameEvent(DamageNumberDisplayed{damage, target, position});
    if (const Ref<Object> rising = DamageText::TryAdd(damage, target, position)) return rising;
    const Ref<Object> instance = RentInactive(PoolCategory::DamageText, "DamageText", 0, {position, nullptr, DamageText::scale});
    const Ref<DamageText> number = PartOf<DamageText>(instance);
    if (!number) return nullptr;
    number->Show(damage, target, position);
    Activate(*instance);
    return instance;
}

Ref<Object> ObjectPoolManager::PopFromPoolCampFire(Vec2 position, Ref<Map> owningMap) {
    Ref<Object> instance = RentInactive(PoolCategory::CampFire, "CampFire", 0, {position});
    if (!instance) return nullptr;
    if (auto fire = instance->Find<CampFire>()) fire->owningMap = owningMap ? owningMap : services.Grid->curMap;
    Activate(*instance);
    return instance;
}

Ref<Object> ObjectPoolManager::CreateAttachEffect(PlayerAttachEffect kind, Object* parent, Vec2 position) {
    Ref<Object> effect = RentInactive(PoolCategory::PlayerAttachEffect, Name(kind), Int(kind), {position, parent});
    if (effect) Activate(*effect);
    return effect;
}

// ---- Marks where a monster is about to appear ----

Ref<Object> ObjectPoolManager::PopSummonEnemy(Vec2 position, Object* parent, SpawnEnemyType type, SpawnEnemyBossType boss, bool isBoss) {
    Ref<Object> instance = RentInactive(PoolCategory::SummonEnemy, "SummonEnemy", 0, {position, parent, 1, true});
    Ref<SummonEnemy> marker = instance ? instance->Find<SummonEnemy>() : nullptr;
    if (!marker) return nullptr;
    marker->enemyType = type;
    marker->enemyBossType = boss;
    marker->isWaveBossSpawn = isBoss;
    marker->arcadeWaveShardCount = 0;
    Activate(*instance);
    return instance;
}

Ref<Object> ObjectPoolManager::PopFromPoolSummonEnemy(SpawnEnemyType type, Vec2 position, Object* parent) {
    return PopSummonEnemy(position, parent, type, SpawnEnemyBossType::DarkNightGeneral, false);
}

Ref<Object> ObjectPoolManager::PopFromPoolSummonEnemyBoss(SpawnEnemyBossType type, Vec2 position, Object* parent) {
    return PopSummonEnemy(position, parent, SpawnEnemyType::Ghoul, type, true);
}

bool ObjectPoolManager::HasPendingSummonEnemyMarkerForCurrentMap() const {
    const Ref<Map> room = services.Grid->curMap;
    return std::ranges::any_of(out[static_cast<std::size_t>(PoolCategory::SummonEnemy)], [&](const Out& used) {
        auto marker = used.instance ? used.instance->Find<SummonEnemy>() : nullptr;
        return marker && marker->IsPendingForMap(room);
    });
}
