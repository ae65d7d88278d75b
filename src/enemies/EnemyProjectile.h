#pragma once

#include "data/EffectTypes.h"
#include "enemies/EnemyMove.h"
#include "engine/Collider.h"
#include "framework/TickBinding.h"
#include "world/Danger.h"

class Enemy_LongDistance;

// Shoots when the animation says so. Bombs fall where the hero stood a second ago.
class EnemyAttackFire : public EnemyCombatRuntimeBehaviour {
public:
    void OnCreated() override;
    void Fire();
    void OnFire(EnemyProjectiles type);
    OPERATIONS(Fire);

private:
    void Shoot(EnemyProjectiles type, Direction way, float turn);
    Routine WaitBomb(EnemyProjectiles type);
    Ref<Enemy_LongDistance> enemy;
};

// A monster's shot. A hero with a mirror shield sends it back.
class EnemyProjectile : public EnemyCombatRuntimeBehaviour, public IFixedTickable {
public:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnTriggerEnter(Collider& other) override;
    void FixedTick(float fixedDeltaTime) override;
    static Ref<EnemyProjectile> Send(EnemyProjectiles type, Enemy_LongDistance& shooter, const NodeRef& from, Direction way);  // from his own cell, or another
    void SetDirection(Direction dir);
    bool TryReturnToPool();

    FIELD(bool, isAutoDestroy, false);         // lives on after a hit
    FIELD(std::vector<Ref<Object>>, directionObject, {});  // by Direction; without any it stays where it is
    FIELD(Particles, attackParticle, Particles::Total);
    std::optional<Danger> line;                // where it will fly
    Ref<Enemy_LongDistance> enemy;
    Direction direction = Direction::Up;
    bool reflect = false;                      // it hits monsters now
    Ref<Object> awaited;                       // the hero, whom it has touched, but on another cell

private:
    bool HitHero(Object& other);
    bool HitMonster(Object& other);
    void Sparkle(const Object& at);
    Handle tick;
};

// Dangerous for a moment, gone after another.
class EnemyProjectileAutoDestory : public Component {
public:
    void OnEnabled() override;
    void OnTick() override;

    FIELD(float, colliderOffTime, 0.15f);      // s
    FIELD(float, destroyTime, 1);              // s

private:
    float age = 0;
};
