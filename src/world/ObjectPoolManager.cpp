#include "world/ObjectPoolManager.h"

// STAND-IN: lends nothing yet.
COMPONENT(ObjectPoolManager);

ObjectPoolManager::ObjectPoolManager() = default;
void ObjectPoolManager::OnCreated() { Singleton::OnCreated(); }
void ObjectPoolManager::OnDisabled() {}
void ObjectPoolManager::OnDestroyed() {}
Ref<Object> ObjectPoolManager::PopFromPool(Particles, Vec2) { return nullptr; }
Ref<Object> ObjectPoolManager::PopFromPool(Projectiles, Vec2) { return nullptr; }
Ref<Object> ObjectPoolManager::PopFromPoolDamagetext(Vec2, int, DamageTarget) { return nullptr; }
void ObjectPoolManager::PushToPool(Ref<Object> instance) { if (instance) instance->SetActive(false); }
