#pragma once

#include <unordered_map>

#include "data/EnemyTypeData.h"
#include "dungeon/Trap.h"
#include "engine/Collider.h"
#include "engine/Layers.h"
#include "engine/Tween.h"
#include "engine/draw/SpriteRenderer.h"
#include "framework/TickBinding.h"

// What lies on the floor and hurts. All wait until the floor is being played.

bool Flood(const NodeRef& cell);  // plain floor becomes a swamp

// Runs along its rail, back and forth.
class Trap_Saw : public Trap {
public:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    bool Runs() const { return isMove; }

    FIELD(Ref<SpriteRenderer>, sprite, nullptr);
    FIELD(int, sawDamage, 1);
    FIELD(float, sawSpeed, 1);   // units per second
    FIELD(int, sawStartX, 0);    // the rail's ends
    FIELD(int, sawEndX, 0);

private:
    Routine StartMovementWhenFloorStarts();
    Routine Cut(Ref<Character> victim);
    Sequence movement;
    std::unordered_map<Ref<Character>, RoutineHandle> cuts;  // of each whom it touches
    bool isMove = true;          // false: a blessing has stopped it for this visit
};

// Spikes that come out in turn.
class Trap_Thorn : public TrapRuntimeBehaviour {
public:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    bool AreOut() const { return isAttack; }

    FIELD(LayerMask, checkLayer, {});
    FIELD(std::vector<Ref<Animator>>, animators, {});
    FIELD(Ref<SpriteRenderer>, underThorn, nullptr);
    FIELD(int, spearDamage, 1);
    FIELD(float, spearTime, 2);  // s, of rest between strikes
    FIELD(float, spearStartDelay, 0);  // s: so a row of them can strike one after another

private:
    Routine SpearAttackRoutine();
    void Strike(Character& victim);
    std::vector<Ref<Character>> victims;  // who stand on it
    bool isAttack = false;       // the spikes are out
};

// Sleeps until the hero comes near, and bursts.
class Trap_ThornMonster : public TrapRuntimeBehaviour, public ILowFrequencyTickable {
public:
    void OnEnabled() override;
    void OnDisabled() override;
    void LowFrequencyTick(float elapsedTime) override;

    FIELD(LayerMask, checkLayer, {});
    FIELD(Ref<Animator>, animator, nullptr);
    FIELD(int, damage, 1);
    FIELD(int, range, 1);        // cells

private:
    Routine TriggerOn();
    bool IsNear(const NodeRef& node) const;
    NodeRef thisNode;
    Handle tick;
    bool isTrigger = false;
};

// Hurts whoever bumps into it.
class Trap_ThornStone : public TrapRuntimeBehaviour {
public:
    void Attack();
    FIELD(int, damage, 1);
};

// Becomes one of several monsters when its room starts.
class Trap_RandomEnemy : public TrapRuntimeBehaviour {
public:
    void OnFirstFrame() override;
    FIELD(std::vector<EnemyTypeData>, enemyTypeList, {});
};
