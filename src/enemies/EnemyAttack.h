#pragma once

#include "data/MonsterTypes.h"
#include "enemies/EnemyMove.h"

// Whatever hits the hero goes through here: his defences, the harm, and all that answers it.
class EnemyAttack : public EnemyCombatRuntimeBehaviour {
public:
    EnemyAttack();
    void OnCreated() override;

    void Attack(Vec2 attackerPosition);                   // with the monster's own damage
    void Attack(Vec2 attackerPosition, int damage);
    void Attack();                                        // from nowhere: no guard helps
    void AttackNoGuard(int damage) { Resolve(damage, nullptr); }

    Ref<Enemy> enemy;
    bool isMelleType = true;                              // it can be struck back

private:
    void Resolve(int damage, const Vec2* attacker);
    bool IsBlocked(int damage);
    void Hurt(int damage);
    void Reflect(int damage);
    void React(int damage);
};

// Whether a blow meets the hero. The animation calls Hit at the moment of impact.
class EnemyAttackHit : public EnemyCombatRuntimeBehaviour {
public:
    EnemyAttackHit();
    void OnCreated() override;
    void Hit();
    void OnHit(MonsterType type);
    bool CheckHit(MonsterType type);
    OPERATIONS(Hit);

private:
    void ShowEffect(MonsterType type);
    Ref<Enemy> enemy;
};
