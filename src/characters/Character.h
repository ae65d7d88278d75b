#pragma once

#include "data/MapTypes.h"
#include "dungeon/Node.h"
#include "engine/Animator.h"
#include "engine/Collider.h"
#include "engine/Event.h"
#include "engine/draw/SpriteRenderer.h"
#include "framework/Managers.h"
#include "framework/TickBinding.h"

class Enemy;
class Player;

// How a hit flashes. Which one is used is told by its index in GameManager's lists.
struct BlinkType {
    FIELD(Color, color, white);
    FIELD(float, time, 0.3f);  // s, of the whole flash
    FIELD(int, count, 2);
};

// Every fighter on the grid: heroes and monsters. Here are the hit points, what can happen to a body, and the cell that
// it stands on.
class Character : public Component, public IFrameTickable {
public:
    Character();
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void Tick(float deltaTime) final { FrameTick(deltaTime); }

    virtual void Init() {}
    virtual void FrameTick(float deltaTime);  // counts down what lasts for a while
    virtual float GetShieldRate() = 0;        // percent, to block a blow
    virtual int GetDamage() { return AttackDamage; }
    virtual float GetAttackDelay() { return AttackDelayTime; }

    // HP and shield. The setters run the rules of damage and do nothing between two floors; SetHP and SetShield skip
    // both and never report a loss.
    int HP() const { return hp; }
    virtual void HP(int value);
    virtual void SetHP(int value);
    int Shield() const { return shield; }
    virtual void Shield(int value);
    virtual void SetShield(int value);
    bool ExistHP() const { return hp >= 1 || shield > 0; }  // alive
    Event<> HPChange, HPReduce;               // after every change; when one went down
    virtual void HPCheck() {}                 // hears HPChange
    virtual void HPDecrease();                // hears HPReduce; death begins here
    void FinishOff();                         // dead at once, past all rules of damage

    ::Direction Direction() const { return direction; }
    virtual void Direction(::Direction value);

    // ---- Death and falls. Heroes may come back, see Player_Death.cpp; monsters are gone, see Enemy_Death.cpp. ----
    virtual Routine Die() = 0;
    virtual void Drop();                      // into a pit
    virtual Routine DropCoroutine() = 0;

    // ---- Flashes and lasting harm (Character_Status.cpp) ----
    void Blink(int index = 0);                // a hit
    void BlinkTrap(int index = 0);            // a trap: it protects from traps and effects for a moment
    void BlinkAll(int index = 0);             // invulnerable
    Routine Poison(int poisonDamage, float poisonTime);
    bool Burn(int damage, int ticks, float chance = 100);  // false, here and below: it doesn't take hold
    bool Freeze(float seconds, const NodeRef& at = nullptr);  // monsters only; the ghost king, where his core is. Who freezes several plays the sound once
    void Thaw();
    void Release();                           // whatever holds it ends
    bool Daze(float seconds);                 // stunned
    bool Petrify(float seconds);              // turned to stone
    void BlackLightSword(Vec2 position);
    void RestoreDefaultRendererVisual();
    void ShowStatusTint();                    // of what lasts on him now
    void WearMaterial(const MaterialRef& material);  // when nothing else happens to the body

    // For what remembers a character over a wait, see Lease.h.
    int ActivationVersion() const { return activationVersion; }
    bool IsActivationVersionCurrent(int version) const { return version == activationVersion && IsActiveAndEnabled(); }

    // ---- The cell ----
    bool OccupyNode(const NodeRef& node);     // ThisNode stays as it is
    bool ReleaseNode(const NodeRef& node);
    bool TryTransferNodeOccupancy(const NodeRef& destination);
    NodeRef ThisNode, PrevNode;
    TileTrigger ThisNodeTrigger = TileTrigger::Empty, PrevNodeTrigger = TileTrigger::Empty;

    FIELD(int, AttackDamage, 1);              // fields, so that the lines of a hero's levels can name them
    FIELD(float, ShieldRate, 0);              // percent
    FIELD(int, AttackDistance, 1);            // cells
    FIELD(float, Accuracy, 100);              // percent
    FIELD(float, VampireRate, 0);             // percent
    int MaxHP = 10, AttackDamagePlus = 0;
    float AttackDelayTime = 1, MoveSpeed = 1, MoveDelay = 1, DefencedAttackRate = 0;
    bool FirstBlock = false;                  // blocks the next blow for certain
    bool Fire = false, ForceMoving = false, Frozenable = true, Frozen = false, Stone = false, Stun = false;
    bool CanAct() const { return !Frozen && !Stone && !Stun && !ForceMoving; }
    bool IsPoison = false, IsBigBangDamaged = false, isInked = false, isFrostbite = false;
    bool IsImmotal = false, IsDrop = false, IsDead = false, IsBackAttacked = false, IsDie = false;
    bool IsBlink = false, IsBlinkTrap = false;
    bool IsSafeFromEffects() const { return IsBlinkTrap || IsImmotal; }  // and from traps, just now
    float FrozenTimer = 0, StonedTimer = 0, StunTimer = 0;  // s, left

    FIELD(Ref<SpriteRenderer>, thisRenderer, nullptr);
    FIELD(Ref<Object>, standing, nullptr);    // seen only while it stands on the ground: its shadow, its health
    FIELD(Ref<SpriteRenderer>, FrozenRenderer, nullptr);
    FIELD(Ref<SpriteRenderer>, StonedRenderer, nullptr);
    Ref<Animator> thisAnimator;
    Ref<Collider> BoxCollider2D;
    Ref<Player> thisPlayer;                   // itself, when it is one
    Ref<Enemy> thisEnemy;

    OPERATIONS(Drop);
    void SortAt(float y);                     // among those who stand higher and lower in the room
    static int DepthAt(float y) { return 1000 - 10 * static_cast<int>(y); }  // what stands lower is drawn later

protected:
    int FallenDepth() const { return DepthAt(ThisNode ? ThisNode->position.y : ThisObject().Position().y) - 1; }
    void SetColliderEnabled(bool isEnabled);
    void ClearCrowdControl();                 // neither frozen, stoned, stunned nor pushed
    void ResetAnimatorBools();
    virtual void BeginDeath();                // HP and shield are gone
    virtual void ShowStun(bool) {}
    void ReleaseOccupiedNode();
    void FallOutOfSight(std::function<void()> landing);
    void SortInto(std::string_view sortingLayer);  // "Character", or "Drop" below the floor
    bool IsMoving() const;                    // a tween carries it

    int hp = 10, shield = 0;
    ::Direction direction = ::Direction::Down;
    MaterialRef defaultMaterial;              // how the body looks when nothing happens to it

private:
    void ResetTransientStateForLifecycle();
    bool HasEnded(float& timer, float deltaTime);
    Routine BlinkCoroutine(int index);
    Routine BlinkTrapCoroutine(int index);
    Routine BlinkAllCoroutine(int index);
    Routine EndBlinkAll();
    Routine ShowFlashes(BlinkType type);
    Routine DamageBlackLightSword();
    std::optional<BlinkType> FindBlinkType(int index) const;
    bool IsFlashing() const;
    bool MayBeHeld() const;
    void HoldStill(std::string_view keptBool = {});
    Routine BurnOn(int damage, int ticks);

    Handle tick;
    int activationVersion = 0;
    bool isBlinkAll = false;
    double invulnerableUntil = 0;             // real time, which no clock setting can move
    Color defaultColour = white;
};
