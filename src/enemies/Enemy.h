#pragma once

#include "characters/Character.h"
#include "framework/StateMachine.h"
#include "world/Loot.h"

enum class DamageTarget : int;
enum class DropItem : int;
enum class MonsterType : int;
enum class Particles : int;
class EnemyAttack;
class EnemyMove;
class Item;
class Map;
struct EnemyData;

void Read(Loading&, const Value&, MonsterType&);  // for who needs no more than the name

// Every monster and boss. Its kind adds a state machine and little more.
class Enemy : public Character, public ILowFrequencyTickable {
public:
    Enemy();
    void OnCreated() override;
    void OnEnabled() override;
    void OnFirstFrame() override;
    void OnDisabled() override;
    void Init() override;
    void FrameTick(float deltaTime) override;
    void LowFrequencyTick(float elapsedTime) override;  // harm that lasts

    // ---- Statistics (Enemy.cpp) ----
    float GetShieldRate() override;
    float GetAttackDelay() override;
    virtual int GetTargettingDistance();
    virtual float GetMoveSpeed();
    virtual float GetMoveDelay();
    virtual int GetAttackDistance();
    virtual bool IsAttackAble() const;         // a blow can hit it now; many bosses have their own answer
    virtual bool IsAttackAbleVision() const;   // so can a vision mage's tokens
    bool IsFrozenable() const;
    bool IsTrainingDummy() const;
    bool IsNest() const { return IsNamed("EnemyBox"); }  // of others
    bool IsYoung() const { return IsNamed("Baby"); }
    using Character::Direction;
    void Direction(::Direction value) override;
    void EnemyHPSetting();

    // ---- Damage and death (Enemy_Damage.cpp) ----
    using Character::HP;
    using Character::Shield;
    void HP(int value) override;
    void SetHP(int value) override;
    void Shield(int value) override;
    void SetShield(int value) override;
    void HPCheck() override;
    void HPDecrease() override;
    Routine Die() override;                    // Enemy_Death.cpp
    Routine DropCoroutine() override;
    void ApplyDirectHealthDamage(int damage);  // spread from others: it spreads no further
    virtual void BlowLanded() {}               // on a hero who still lives

    // What sets some apart when they are hurt
    virtual bool ComesBack() const { return false; }         // from this death
    virtual void Revive() {}                                 // does so, once it has fallen
    virtual bool IsAwaited() const { return false; }         // not in the fight now, but the room isn't won without it
    virtual bool IsUntouchable() const { return false; }     // in the middle of a leap, say
    virtual bool CountsAsBoss() const { return isBoss; }     // for the blessings that know a difference
    virtual float Frailty() const { return 0; }              // so much is added to each hit
    virtual bool SharesHarm() const { return true; }         // blessings let others feel what hurts it
    virtual bool SplitsHarm() const { return true; }         // joint responsibility takes most of it away
    virtual void HPWillBe([[maybe_unused]] int value, [[maybe_unused]] DamageTarget number) {}  // some share one health
    virtual std::vector<Ref<Enemy>> DefendingHands() const { return {}; }  // of a boss behind his hands: fire catches them

    // ---- What heroes and blessings leave on it (Enemy_Status.cpp) ----
    void Inked();                              // slower by a fifth for 5 s; each time anew
    void Frostbite();                          // by three tenths
    void SoulHunterMark(float seconds);        // who dies with it yields a soul
    void BackAttacked();                       // hits hurt half as much again, for 10 s
    void VisionToken();                        // one more, up to 3, for 10 s
    void VisionErase();
    void VisionExplosion(Particles particle);  // the same, and it is seen
    void ForceMove(const NodeRef& next);       // pushed, into a pit perhaps
    void EnsureStatusTicks();                  // the hero may hold something by now that hurts it again and again

    // ---- Its young (Enemy_Young.cpp): baby slimes around it, made from the template of that name ----
    int SpawnPooledBabySlimes(int maxCount, bool allowDropFloor, const std::string& young);       // so many came
    bool TrySpawnDeathBabySlimesOnce(int maxCount, bool allowDropFloor, const std::string& young);  // once in a life

    // ---- Drops (Enemy_Drops.cpp) ----
    virtual void ItemDrop();
    void ItemDrop(DropItem itemType, int itemMinCount, int itemMaxCount);
    void ItemDrop(DropItem itemType, int itemMinCount, int itemMaxCount, const NodeRef& node);
    void GoldDrop(int minCount, int maxCount);
    void GoldDrop(int minCount, int maxCount, const NodeRef& node);
    void MatDrop();
    void DropCampFire();
    void ScatterGold();                        // a golden ghoul's, over the cells around it

    // ---- Life in a room (Enemy_Activation.cpp) ----
    void PrepareForFreshRent();
    void DetachFromOwningMapWithoutRewards();
    bool IsResumingFromMapSuspension() const;  // its room is shown again: no reset
    bool IsMapHierarchySuspending() const;     // hidden only because its room is
    bool EnsureStationaryBlockingTile();       // for those that never move
    virtual void SetRedEye(bool on);
    static void ShowInDark(Object& object, bool isShown);  // its parts
    virtual bool IsDisguised() const { return false; }  // nobody takes it for a monster, so it is in none of the room's lists

    // ---- Its state machine, run once a frame. The dead and the falling are left alone. True: it was sent back to `idle`
    // by a freeze, a stone, a stun or a push, or by the floor's end. ----
    template <class T>
    struct MachineRules {
        State<T>* idle;
        State<T>* die;
        State<T>* initial = nullptr;           // none: `idle`
        State<T>* protectedState = nullptr;    // nothing interrupts it
        bool preserveInitialState = false, respectInterruptions = true, returnToIdleWhenPaused = false;
    };
    template <class T>
    bool TickStateMachine(StateMachine<T>& machine, const MachineRules<T>& rules);
    bool IsAiTickStarted() const { return isAiTickInitialized; }
    WaitFor WaitWhileCrowdControlled() const;

    const EnemyData& Data() const;             // of content/records, by its type
    FIELD(MonsterType, enemyType);
    FIELD(std::string, record, "");            // empty: that of its type
    FIELD(std::string, form, "");              // of one who comes back changed
    std::string KnownAs() const;               // its name among texts and pictures: that of its type, and behind "_" the form
    FIELD(Ref<Object>, hpBarObject, nullptr);
    FIELD(Ref<Object>, hpBarGauge, nullptr);
    FIELD(bool, isBoss, false);
    FIELD(Ref<Object>, abyssBarrior, nullptr); // while shown, it takes the next hit
    FIELD(Ref<Object>, backAttackedMark, nullptr);
    FIELD(Ref<Object>, fuse, nullptr);
    FIELD(Ref<Object>, stun, nullptr);
    FIELD(Ref<Object>, scar, nullptr);
    FIELD(Ref<Object>, hunterMark, nullptr);
    FIELD(Ref<Object>, enemyBuff, nullptr);
    FIELD(Ref<Object>, enemyDebuff, nullptr);
    FIELD(std::vector<Ref<Object>>, visionTokenTransform, {});
    FIELD(std::string, explosionBabySlime, "");  // what one blessing lets loose at its death

    Ref<EnemyMove> thisEnemyMove;
    Ref<EnemyAttack> thisEnemyAttack;
    Vec2 initPosition;                         // of this life: it wanders around it
    bool bossClearEffect = false, isMoveable = false, isRedEye = false, MoveDebuff = false;
    std::vector<NodeRef> AttackNode;           // cells of the blow it prepares
    float firstAttackTime = 0;
    RoutineHandle idleToMove, moveToMove, fight, warning;  // `warning`: that of the blow in `fight`
    int visionToken = 0, arcadeWaveShardCount = 0;
    RoutineHandle poisonBead, staticCharge;    // while they run, it gets no second one

protected:
    bool EnsureAiTickStarted();                // false until the floor starts
    bool IsPlayRunning() const;
    void Reject();                             // it can't live here
    void LeaveFight();                         // the last one to do so wins the hero the room
    void JoinRoom();                           // its lists, if it isn't in disguise
    void ShowBossBar();                        // full
    void ShowStun(bool isShown) override { if (stun) stun->SetActive(isShown); }

private:
    Ref<Map> owningMap, suspendedOwningMap;
    bool hasCompletedSpawnActivation = false, isResuming = false, isAiTickInitialized = false;
    Ref<Map> ResolveOwningMap() const;
    void RemoveFromMapRegistries(Map& room);
    Routine ReturnInvalidActivationAfterStateChange(int version);
    void ReleaseStationaryBlockingTile();
    void LastOfTheRoom();                      // is switched off after its death
    void ResetForNewLife();
    void NPCCheck();                           // behind some bosses waits a captive, or a pet

    // Damage
    void Take(int& pool, int value, bool isShield);
    int Shape(int damage, DamageTarget& number, bool isShield);
    void SpreadToLikes(int damage);
    void ShareWithAll(int damage);
    void RecordTrainingDummyDamage(int damage);
    void HPReachedNothing();
    void WinRoom();
    Routine WinLater();
    void ClearBossRoom();
    void BossFell();
    void Reward();
    void GainExperience();
    void FillBook();
    void SpreadPlague();
    bool HasBossBar() const;
    bool IsNamed(const char* part) const;      // names decide some rules
    bool IsDungeonMaster() const;
    bool SpawnBaby(const NodeRef& node, const std::string& young);
    void HideBar();
    void FollowWithBar();
    bool isBarDue = false;                     // it shows an older life

    // What is left on it
    Routine SlowDown(int Enemy::*stacks);
    void ShowSlowness();
    float Slowness() const;
    Routine HunterMarkCheck(float seconds);
    Routine BackAttackedCheck();
    Routine VisionTokenCoroutine();
    int inkEffectCount = 0, frostbiteEffectCount = 0;
    Handle statusTick;
    std::array<float, 3> harmWait{};           // s, until each kind of lasting harm can come

    // Drops
    Object* DropParent() const;
    int WithBookBonus(int value) const;
    void SpawnGold(int value, const NodeRef& node, bool explodes);
    int GoldValue(int count) const;

    NodeRef stationaryNode;                    // that it blocks
    bool hasSpawnedDeathBabySlimes = false;
};

template <class T>
bool Enemy::TickStateMachine(StateMachine<T>& machine, const MachineRules<T>& rules) {
    if (!ExistHP() || IsDrop) return false;
    const bool isFirst = !IsAiTickStarted();
    if (!EnsureAiTickStarted()) return false;
    if (isFirst && !rules.preserveInitialState) machine.SetCurrentState(rules.initial ? rules.initial : rules.idle);
    if (CanAct() || !rules.respectInterruptions) {
        if (IsPlayRunning() && ExistHP()) {
            machine.Update();
            return false;
        }
        if (!rules.returnToIdleWhenPaused) return false;
    }
    State<T>* state = machine.GetCurrentState();
    if (!state || state == rules.idle || state == rules.die || state == rules.protectedState) return false;
    machine.ChangeState(rules.idle);
    return true;
}
