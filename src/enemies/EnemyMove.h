#pragma once

#include "data/MapTypes.h"
#include "dungeon/Node.h"
#include "engine/Component.h"
#include "framework/Managers.h"

class Enemy;

// The base of a monster's parts: its walk, its blow, its shots.
class EnemyCombatRuntimeBehaviour : public Component {
public:
    EnemyCombatRuntimeBehaviour();
};

// Walks a monster to a cell, step by step; after each the way is searched anew.
class EnemyMove : public EnemyCombatRuntimeBehaviour {
public:
    EnemyMove();
    void OnCreated() override;
    void OnEnabled() override;

    bool Find(const NodeRef& node);            // false: it walks already, can't, or there is no way
    bool HasPath(const NodeRef& node) const { return GetPathCount(node) > 0; }
    int GetPathCount(const NodeRef& node) const;  // cells, both ends included; 0: no way, or it is there
    void StopMove() { isStop = true; }         // after the step that runs, or the next one
    void StopMoveDie();                        // at once
    void EndWalk();
    bool Finish() const { return finish; }     // no walk runs

    bool Moveable = true;                      // false in the middle of a step
    Ref<Enemy> enemy;

private:
    std::vector<NodeRef> Search(const NodeRef& goal) const;
    bool WalkOn();
    Routine MovePath(NodeRef next);
    Routine Refuse();
    void Enter(const NodeRef& next);
    void Face(const NodeRef& next);
    bool IsAirborne() const;
    int StepsInARow() const;

    NodeRef target;
    Ref<Object> body;                          // hops
    RoutineHandle walk;
    bool finish = true, isStop = false;
    int stepsLeft = 1;
};
