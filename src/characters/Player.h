#pragma once

#include "characters/Character.h"
#include "data/PlayerData.h"
#include "engine/Table.h"
#include "engine/Tween.h"
#include "engine/draw/WorldText.h"

enum class AlterType : int;
enum class DamageTarget : int;
enum class PlayerType : int;
class HeroAttack;
class HeroTokens;
class PlayerMove;
template <class T> class Saved;

void Read(Loading&, const Value&, PlayerType&);  // for who needs no more than the name

struct PlayerSkin {
    FIELD(Ref<Object>, skinObject, nullptr);  // the body, with its attack component
    FIELD(Ref<SpriteRenderer>, skinRenderer, nullptr);
    FIELD(Ref<Animator>, skinAnimator, nullptr);
};

// How a hero's blow differs from its plain damage: more in the sum, a factor, and something on top.
struct DamageTerms {
    float bonus = 0, factor = 1;
    int flat = 0;
};

// A hero. One object for each PlayerType stands in the scene, one of them is current. Every statistic is worked out
// anew each time it is asked for.
//
// A hero's own class, Player_SwordMan and the like, shows only what makes him himself. A rule of what he is (numbers,
// steps, death) goes into Player_X, by the hooks at the end; one of what he does to others into Player_X_Attack, by those
// of HeroAttack; both classes are in one pair of files. What his levels and ultimates change are lines of
// content/records/HeroGrowth.xml, which name fields.
class Player : public Character {
public:
    Player();
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void Init() override;                     // all statistics anew, from the hero's record and level

    // ---- Statistics (Player_Statistics.cpp) ----
    int GetDamage() override;
    float GetAttackDelay() override;
    virtual float OwnAttackDelay() const { return Data().attackDelayTime; }  // s, before anything quickens him
    float GetShieldRate() override;
    virtual int GetMaxHP() const;
    int FullShield() const;                   // with which he sets out
    virtual float GetTotalAttackSpeedRate(float additionalBonus = 0);
    float AttackSpeedRateOfMode(float additionalBonus);  // for who counts pet and stones in the dungeon only
    virtual float GetMoveSpeed();             // cells per second
    float StepTime() { return 1 / std::max(GetMoveSpeed(), 0.1f); }  // s, for one cell
    virtual float GetSkillTime();             // s, to charge the skill
    static constexpr float mostLifeSteal = 10;  // percent
    virtual float GetVampireRate();
    int CalculateAttackDamage(float additionalAttackDamageBonus, float damageCoefficient, int flatDamageAfterBaseRate);
    float CalculateFlatAttackDamage();
    float CalculateFlatAttackDamage(bool includeArcadeAttackDamage, bool includePetAttackDamage, float artifactStatRate,
                                    bool includePriestAttackDamage);
    float CalculateAdditiveAttackDamageRate(float additionalAttackDamageBonus);
    float CalculateAdditiveAttackDamageRate(float additionalAttackDamageBonus, float bossArtifactStatRate);
    float CalculateConditionalAttackDamageBonus(float bossArtifactStatRate);
    int CalculateAttackDamageFromFlat(float flatAttackDamage, float additionalAttackDamageBonus, float damageCoefficient,
                                      int flatDamageAfterBaseRate, float bossArtifactStatRate, bool capAtMaximum);
    int FinalizeAttackDamage(float damage, bool capAtMaximum);
    float CalculateAttackDelay(float additionalAttackSpeedBonus, float minimumDelay);
    float CalculateSkillTime(float baseSkillTime);
    void AnimaitonSpeedInit();                // after each change of a speed
    virtual void AnimaitonMoveSpeedInit();
    virtual void AnimaitonAttackSpeedInit();
    bool CanUpdateAnimatorParameters() const;
    void AddLevelAttackSpeedBonus(float bonus) { LevelAttackSpeedBonus += bonus; }
    void AddLevelMoveSpeedBonus(float bonus) { LevelMoveSpeedBonus += bonus; }
    void AddLevelCastingSpeedBonus(float bonus) { LevelCastingSpeedBonus += bonus; }

    // ---- HP and shield (Player_Health.cpp) ----
    using Character::HP;
    using Character::Shield;
    void HP(int value) override;
    void SetHP(int value) override;
    void Shield(int value) override;
    void SetShield(int value) override;
    void HPCheck() override;
    void HPDecrease() override;
    void PlayerHPSetting();                   // the display follows
    bool LivesOnOnePoint() const;             // some blessings leave him one point, whatever happens
    bool IsOnLastLeaf() const;                // the blessing strengthens him, and says so when it begins
    int Life() const { return FightsOnShield() ? shield : hp; }  // what he dies without
    void SetLife(int points);
    Routine BackAttacked();

    // ---- Levels (Player_Levels.cpp) ----
    virtual void LevelInit();
    virtual void PassiveAlterA();
    virtual void PassiveAlterB();
    virtual void UltimateSkillA();
    virtual void UltimateSkillB();
    int Level() const;                        // 0 to 5
    bool HasUltimateA() const;
    bool HasUltimateB() const;

    // ---- Death, revival, falls (Player_Death.cpp) ----
    Routine Die() override;
    virtual Routine DieCoroutine();           // of a hero who gets up by himself
    Routine Revive(int newHP);
    void Drop() override;
    Routine DropCoroutine() override;
    // While he falls or lies dead, nothing may take the cell that he came from.
    void ReserveTemporaryObstacle(const NodeRef& node);
    void RestoreTemporaryObstacle();
    int IsRevive = 0;                         // the answer to the offer: 0 none yet, 1 declined, 2 accepted
    int ReviveCount = 0;                      // offers accepted
    int revivesLeft = 0;                      // by himself
    std::string PendingReviveAnalyticsSource; // what brings him back
    int OfferedLife() const;                  // with which he gets up then

    void KeepRun();                           // at a camp fire
    void RestoreRun();
    void WakeAtFire();                        // on his cell, as if nothing had happened since

    // ---- How he looks ----
    void DrawOnRow(int y);                    // over a monster on the same row
    void SetShacklesSortingLayer(std::string_view layer);
    void SetShacklesSortingOrder(int order);
    Color GetHideColor() const;
    Color GetOriginFromHideColor() const;
    void Hide(int steps);
    void LeaveHiding();                       // he has struck
    void BeSeen();                            // what else colours him stays, unlike with Reveal
    void Reveal();                            // whatever hid him
    void Shine();                             // his light takes the size that it should have now
    void WearGlass(float seconds);            // it takes the next hit; not while he has one
    void EndOwnGlass();                       // that one; a blessing's stays
    void AngelWingMovement();
    void StopAngelWingMovement();

    const PlayerData& Data() const;           // of content/records, by its type
    FIELD(PlayerType, playerType);
    FIELD(std::vector<PlayerSkin>, playerSkins, {});
    void Say(const std::string& text);        // stands over his head for a moment
    FIELD(Ref<WorldText>, words, nullptr);
    FIELD(Ref<Object>, hpBar, nullptr);       // over his head, for a moment after each change
    FIELD(Ref<Object>, hpBarGauge, nullptr);  // scaled from its left end
    FIELD(Ref<Object>, skillGauge, nullptr);
    FIELD(Ref<Object>, skillGaugeOutline, nullptr);
    FIELD(Ref<SpriteRenderer>, SkillGaugeRenderer, nullptr);
    FIELD(Ref<Object>, lightTransform, nullptr);
    FIELD(Ref<Object>, haloObject, nullptr);
    FIELD(Ref<Animator>, diceAnimator, nullptr);
    FIELD(Ref<Animator>, heartDiceAnimator, nullptr);
    FIELD(Ref<Animator>, luckyPelagoDiceAnimator, nullptr);
    FIELD(Ref<Object>, smokeObject, nullptr);
    FIELD(Ref<Object>, shacklesObject, nullptr);
    FIELD(Ref<Animator>, blessCurseCoin, nullptr);
    FIELD(Ref<Object>, angelWingObject, nullptr);
    FIELD(Ref<Object>, glassBarriorObject, nullptr);
    FIELD(Ref<Object>, abyssShieldObject, nullptr);
    FIELD(Ref<Object>, reverseObject, nullptr);
    FIELD(Ref<Object>, satellite, nullptr);
    FIELD(Ref<Object>, poisonDrops, nullptr);
    FIELD(Ref<Object>, revengeFire, nullptr);
    FIELD(Ref<Object>, glory, nullptr);
    FIELD(Ref<HeroTokens>, tokens, nullptr);  // only some gather any

    // What levels add
    FIELD(int, levelPlusShield, 0);
    FIELD(int, levelPlusHP, 0);
    FIELD(float, LevelAttackSpeedBonus, 0);
    FIELD(float, LevelMoveSpeedBonus, 0);
    FIELD(float, LevelCastingSpeedBonus, 0);
    FIELD(float, skillTime, 1);               // s, to charge the skill, before all that shortens it
    FIELD(float, skillDamageRate, 2);         // of his damage

    int skinIndex = 0;
    template <class T>
    const T& OfSkin(const std::vector<T>& kinds) const {  // the last serves all further skins
        return kinds.at(std::min(static_cast<std::size_t>(skinIndex), kinds.size() - 1));
    }
    float totalShieldRate = 0, totalVampireRate = 0;  // as last worked out, without their caps
    float lightScale = 1;
    bool IsInFight() const;                   // the floor runs, and he has left its safe area
    bool isHide = false;                      // monsters don't see him
    bool isMoveable = true, isAttackable = true;  // the two locks of his actions
    bool isReverse = false, skillOn = false, slideOn = false;
    float reverseTimer = 0;                   // s
    void ReverseControls();                   // for 5 s
    int curHideTurn = 0;                      // steps left hidden
    Ref<Enemy> attackedEnemy;                 // that hit him last
    RoutineHandle poisonDebuff;
    Ref<PlayerMove> thisPlayerMove;
    Ref<HeroAttack> thisPlayerAttack;         // of the skin in use
    OPERATIONS(Init, AngelWingMovement);

    // ---- Hooks of a hero's own class ----
    virtual bool CarriesShield() const { return true; }
    virtual bool FightsOnShield() const { return false; }  // has no HP
    virtual bool GainsAttackSpeed() const { return true; }  // else nothing shortens the pause between his blows
    virtual bool TakesBlessing() const { return true; }  // else only what he accepts of altars and cards
    virtual bool AcceptsBlessing() { return true; }  // that an altar or a card offers him now
    virtual std::string Refusal() const { return ""; }  // the text that says why he wouldn't, in place of the blessing's own
    virtual void OnInit() {}                  // after each Init
    virtual DamageTerms Damage() const { return {}; }
    virtual float PlusShieldRate() { return 0; }  // percent
    virtual bool WardsOff() { return false; }  // he loses neither HP nor shield just now
    virtual int ShapeLoss(int damage) { return damage; }  // before blessings do
    virtual void AfterLoss(int) {}            // of HP or shield; he had so many HP before. If he is dead now, his death begins after this
    virtual int Tokens() const;               // what he has gathered to spend
    enum class Afresh { OldChosen, NewChosen, SetOut, AtFire };  // another hero is chosen; he leaves the camp; he is back at the last fire
    virtual void StartAfresh(Afresh) {}       // forgets what he has gathered
    virtual std::vector<int*> Deeds() { return {}; }  // numbers that he has earned: a camp fire keeps them, and a run through the abyss that goes on later
    virtual bool SpendBarrior(int damage = 1);  // one that is shown takes the harm, and goes; glass does so only if there is any
    virtual void GetUp() {}                   // he lay dead, and spends one of revivesLeft
    virtual bool Guards(Vec2, int) { return false; }  // takes a blow from there, of so much damage, with no harm
    virtual void StepStarts() {}
    virtual void Stepped() {}                 // on another cell, outside of the camp
    virtual bool BreaksGuards() const { return false; }  // as the synergy does
    virtual float StoneBonus() const { return 1; }  // by which the artifacts' stones give more
    virtual void LeaveRoom(bool) {}           // true: for the next floor
    virtual void EnterRoom() {}

protected:
    void BeginDeath() override;

private:
    auto OfRun() { return std::tie(MaxHP, hp, shield, AttackDamagePlus, lightScale, revivesLeft); }
    std::tuple<int, int, int, int, float, int> atFire;
    std::vector<int> deedsAtFire;

    void Lose(int& pool, int damage, DamageTarget number);
    bool ShowZero(int change, DamageTarget number);
    bool IsSaved();
    void GetPointBack();
    void Apply(const struct FieldChanges& line);
    void ForgetLevels();
    void GrantPassive(int index, const std::vector<AlterType>& offered, Saved<int>& chosen, const char* letter);

    enum class Revival { None, Artifact, Revenge, Halo, PhoenixFeather, Offer };
    Revival ChooseRevival() const;
    Routine ReviveBy(Revival revival);
    void BecomeRevengeIncarnation();
    void BurnPhoenixFeather();
    NodeRef FindGround();                     // for one who fell
    void StandAgain();
    void MoveCell(const NodeRef& node);
    void StandOn(const NodeRef& node);
    void FreeHands();                         // nothing that he was about holds him any more
    void EndRun();

    Routine ShowBar();
    void PlaceWords();
    Routine ShowWords();
    RoutineHandle barShown, wordsShown;
    int shownHP = -1;                         // the last change that it told of
    NodeRef temporaryObstacleNode;
    TileTrigger temporaryObstaclePreviousTrigger = TileTrigger::Empty;
    Ref<Object> temporaryObstaclePreviousTriggerObject;
    Sequence angelWingFlight;
    Routine MeltGlass(float seconds);
    RoutineHandle glass;
    std::map<std::string_view, float> authored;  // what levels have changed, as the template says
};
