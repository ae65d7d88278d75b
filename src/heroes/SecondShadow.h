#pragma once

#include "characters/PlayerAttack.h"
#include "dungeon/Node.h"
#include "engine/Animator.h"
#include "engine/draw/Particles.h"

class Player;

// A shadow of the hero, as he looks and moves. It stays where it was put, and strikes whoever stands beside it when he
// strikes.
class SecondShadow : public PlayerCombatRuntimeBehaviour {
public:
    void OnEnabled() override;
    void OnDisabled() override;
    void SetDirection(Direction way);
    void ShadowAttack(const NodeRef& at);      // there, or at anybody beside it; at nobody it swings in vain
    void ShadowNinjaAttack();                  // throws stars to all sides

    FIELD(Ref<Animator>, movement, nullptr);
    FIELD(Ref<SpriteRenderer>, picture, nullptr);
    FIELD(Ref<ParticleSystem>, cut, nullptr);  // is seen where it strikes
    OPERATIONS(Hit, Fire, SetCounterAttack);

private:
    void Hit();
    void Fire() { Hit(); }                     // when the hero shoots
    void SetCounterAttack() {}                 // a samurai wards off blows meanwhile; it feels none
    NodeRef cell, aim;
};

// The shadow turns as he does, and strikes when he strikes.
void ShadowStrikes(const Player& hero, const NodeRef& at = nullptr);
