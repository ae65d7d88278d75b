#pragma once

#include "data/EffectTypes.h"
#include "dungeon/Trap.h"
#include "engine/Collider.h"
#include "engine/Sound.h"
#include "engine/draw/SpriteRenderer.h"
#include "framework/TickBinding.h"
#include "world/Danger.h"

class Enemy;
class Player;

// Shoots without looking, again and again, so its line is a weapon for who reads it. It swells before each shot.
class Trap_Fire : public Trap {
public:
    void OnCreated() override;
    void OnEnabled() override;

    FIELD(TrapProjectiles, arrowType, TrapProjectiles::Total);  // Total: none
    FIELD(int, arrowDamage, 1);
    FIELD(float, arrowTime, 2);                 // s, from shot to shot
    FIELD(float, arrowSpeed, 10);               // cells per second
    FIELD(float, arrowStartDelay, 0);           // s
    FIELD(std::vector<Direction>, direction, {Direction::Down});  // one, or several at once
    FIELD(SoundClip, shotSFX, nullptr);         // of one in sight
    FIELD(Ref<SpriteRenderer>, thisRenderer, nullptr);
    FIELD(std::vector<Sprite>, directionSprite, {});  // up, down, side, for one that looks where it shoots

private:
    Routine Shooting();
    void Shoot(::Direction way);
    std::vector<Danger::Cell> Line(::Direction way, float seconds) const;
};

// Spent by the first that it touches. A hero with a mirror shield sends it back.
class TrapProjectile : public TrapRuntimeBehaviour, public IFixedTickable {
public:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnTriggerEnter(Collider& other) override;
    void FixedTick(float fixedDeltaTime) override;
    void SetDirection(Direction dir);

    FIELD(std::vector<Ref<Object>>, directionObject, {});  // by Direction
    FIELD(Particles, attackParticle, Particles::Total);
    Ref<Trap_Fire> trap;
    std::optional<Danger> line;                 // where it will fly
    bool reflect = false;
    Ref<Player> awaited;                        // it has touched him, but he is on another cell

private:
    bool HitHero(Player& hero);                 // false: it flies back
    void HitMonster(Enemy& monster);
    void End(const Object& at);
    Direction direction = Direction::Up;
    Handle tick;
};
