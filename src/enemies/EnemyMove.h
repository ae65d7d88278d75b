#pragma once

#include "composition/Managers.h"
#include "data/MapTypes.h"
#include "dungeon/Node.h"
#include "engine/Component.h"

class Enemy;

struct EnemyAttackRuntimeServices {
    MANAGER(ObjectPoolManager, ObjectPools);
    MANAGER(GameManager, Game);
    MANAGER(BuffDebuffManager, Buffs);
    MANAGER(GridManager, Grid);
    MANAGER(SoundManager, Sound);
    MANAGER(Infomation, Progression);
    MANAGER(ArtifactManager, Artifacts);
    MANAGER(ArcadeManager, Arcade);
    MANAGER(AbyssManager, Abyss);
};

// The base of a monster's parts: its walk, its blow, its shots.
class EnemyCombatRuntimeBehaviour : public Component {
public:
    EnemyCombatRuntimeBehaviour();
    EnemyAttackRuntimeServices services;
};

// Walks a monster along paths, a cell at a time. Its owner completes this head from the rules of movement.
class EnemyMove : public EnemyCombatRuntimeBehaviour {
public:
    EnemyMove();
    void OnCreated() override;
    void OnDisabled() override;

    Ref<Enemy> enemy;
};
