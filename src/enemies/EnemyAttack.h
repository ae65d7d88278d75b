#pragma once

#include "enemies/EnemyMove.h"

enum class MonsterType : int;

// A monster that can hurt the hero. How it does so is told by Harm (characters/Hits.h).
class EnemyAttack : public EnemyCombatRuntimeBehaviour {
public:
    EnemyAttack();
    void OnCreated() override;
    bool isMelleType = true;                              // it can be struck back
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
