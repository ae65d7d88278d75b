#pragma once

#include "data/MapTypes.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Layers.h"
#include "framework/Managers.h"

class Character;

// Deals a hero's blows. It sits on the object of the skin in use; the attack animation's events drive it, and moving
// decides whom it strikes.
class PlayerAttack : public Component {
public:
    PlayerAttack();
    virtual void Attack(Character& target, int damage) = 0;
    virtual void SkillAttack(Character& target) = 0;
    virtual void OnHit(Ref<Character>) {}
    virtual void OnSkillHit(Ref<Character>) {}
    virtual void OnFire(Ref<Character>) {}
    virtual void OnSkillFire(Ref<Character>) {}
    virtual void SkillLands() {}  // whether it meets anybody or not

    FIELD(LayerMask, attackCheckLayer, {});
    FIELD(LayerMask, skillCheckLayer, {});
    Ref<Character> Target;
};

// Hears the animation: a blow lands now. Without a target nothing happens.
class PlayerAttackHit : public Component {
public:
    void OnCreated() override;
    void Hit();
    void SkillHit();
    OPERATIONS(Hit, SkillHit);
    Event<Ref<Character>> HitEvent, SkillHitEvent;

private:
    Ref<PlayerAttack> attack;
};

// The same for shots, which need no target.
class PlayerAttackFire : public Component {
public:
    void OnCreated() override;
    void Fire();
    void SkillFire();
    OPERATIONS(Fire, SkillFire);
    Event<Ref<Character>> FireEvent, SkillFireEvent;

private:
    Ref<PlayerAttack> attack;
};

// The base of what flies or acts for the hero on its own.
class PlayerCombatRuntimeBehaviour : public Component {
public:
    PlayerCombatRuntimeBehaviour();
};
