#pragma once

#include "enemies/EnemyMove.h"

class Character;

// Deals a monster's blows. Its owner completes this head from the rules of monsters' attacks.
class EnemyAttack : public EnemyCombatRuntimeBehaviour {
public:
    EnemyAttack();
    void OnCreated() override;

    Ref<Enemy> enemy;
};
