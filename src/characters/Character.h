#pragma once

#include "composition/Managers.h"
#include "data/EffectTypes.h"
#include "data/MapTypes.h"
#include "dungeon/Node.h"
#include "engine/Animator.h"
#include "engine/Collider.h"
#include "engine/Event.h"
#include "engine/draw/SpriteRenderer.h"
#include "framework/TickBinding.h"

class Enemy;
class Player;

// How a hit flashes. Which one is used is told by its index in GameManager's lists.
struct BlinkType {
    FIELD(Color, color, white);
    FIELD(float, time, 0.3f);  // s, of the whole flash
    FIELD(int, count, 2);
};

struct CharacterRuntimeServices {
    MANAGER(ObjectPoolManager, ObjectPools);
    MANAGER(GameManager, Game);
    MANAGER(BuffDebuffManager, Buffs);
    MANAGER(GridManager, Grid);
    MANAGER(SoundManager, Sound);
    MANAGER(Infomation, Progression);
    MANAGER(UIManager, Ui);
    MANAGER(AchieveManager, Achievements);
    MANAGER(ScreenShot, ScreenCapture);
    MANAGER(ArtifactManager, Artifacts);
    MANAGER(ArcadeManager, Arcade);
    MANAGER(::FollowCamera, FollowCamera);
    MANAGER(AlterManager, Alter);
    MANAGER(PriestManager, Priest);
    MANAGER(TreasureManager, Treasures);
    MANAGER(MonsterShopManager, MonsterShop);
    MANAGER(TransitionManager, Transitions);
    MANAGER(::Analytics, Analytics);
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

    ::Direction Direction() const { return direction; }
    virtual void Direction(::Direction value);

    // Death, revival, falls (Character_Death.cpp)
    virtual void Drop();                      // into a pit
    Routine Die();
    Routine DieCoroutine();                   // the Ghoul's own
    Routine Revive(int reviveHP);
    Routine DropCoroutine();

    // Flashes and lasting harm (Character_Status.cpp)
    void Blink(int index = 0);                // a hit
    void BlinkTrap(int index = 0);            // a trap: it protects from traps and effects for a moment
    void BlinkAll(int index = 0);             // invulnerable
    Routine Poison(int poisonDamage, float poisonTime);
    void BlackLightSword(Vec2 position);
    void RestoreDefaultRendererVisual();

    // For what remembers a character over a wait: a pooled one may be somebody else by then.
    int ActivationVersion() const { return activationVersion; }
    bool IsActivationVersionCurrent(int version) const { return version == activationVersion && IsActiveAndEnabled(); }

    // The cell
    void OccupyNode(const NodeRef& node);
    void ReleaseNode(const NodeRef& node);
    bool TryTransferNodeOccupancy(const NodeRef& destination);
    void ReserveTemporaryObstacle(const NodeRef& node);
    NodeRef ThisNode, PrevNode;
    TileTrigger ThisNodeTrigger = TileTrigger::Empty, PrevNodeTrigger = TileTrigger::Empty;

    int MaxHP = 10, AttackDamage = 1, AttackDamagePlus = 0, AttackDistance = 1;
    float ShieldRate = 0, AttackDelayTime = 1, MoveSpeed = 1, MoveDelay = 1, Accuracy = 100, VampireRate = 0, DefencedAttackRate = 0;
    bool FirstBlock = false;                  // blocks the next blow for certain
    bool Fire = false, ForceMoving = false, Frozenable = true, Frozen = false, Stone = false, Stun = false;
    bool IsPoison = false, IsBigBangDamaged = false, isInked = false, isFrostbite = false;
    bool IsImmotal = false, IsDrop = false, IsDead = false, IsBackAttacked = false, IsDie = false;
    bool IsBlink = false, IsBlinkTrap = false;
    float FrozenTimer = 0, StonedTimer = 0, StunTimer = 0;  // s, left
    int IsRevive = 0;                         // the answer to the offer: 0 none yet, 1 declined, 2 accepted
    int ReviveCount = 0;
    std::string PendingReviveAnalyticsSource;
    static constexpr int reviveHP = 3;

    FIELD(Ref<SpriteRenderer>, thisRenderer, nullptr);
    FIELD(Ref<SpriteRenderer>, FrozenRenderer, nullptr);
    FIELD(Ref<SpriteRenderer>, StonedRenderer, nullptr);
    Ref<Animator> thisAnimator;
    Ref<Collider> BoxCollider2D;
    Ref<Player> thisPlayer;                   // itself, when it is one
    Ref<Enemy> thisEnemy;

    CharacterRuntimeServices services;
    OPERATIONS(Drop);

protected:
    void SetColliderEnabled(bool isEnabled);
    int hp = 10, shield = 0;
    ::Direction direction = ::Direction::Down;

private:
    Routine BlinkCoroutine(int index);
    Routine BlinkTrapCoroutine(int index);
    Routine BlinkAllCoroutine(int index);
    bool TryRestoreTemporaryObstacle(const NodeRef& expectedNode);
    void ReleaseOccupiedNode();
    void RestoreInterruptedPlayerTileState();

    Handle tick;
    int activationVersion = 0;
    NodeRef temporaryObstacleNode;
    TileTrigger temporaryObstaclePreviousTrigger = TileTrigger::Empty;
    Ref<Object> temporaryObstaclePreviousTriggerObject;
    double invulnerableUntil = 0;             // real time, which no clock setting can move
    BlinkType blinkType;
    bool blinkEnable = true;
    MaterialRef defaultMaterial;
    Color defaultColour = white;
};
