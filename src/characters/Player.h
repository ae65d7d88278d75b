#pragma once

#include "characters/Character.h"
#include "data/PlayerData.h"
#include "data/PlayerTypes.h"
#include "engine/Tween.h"

class PlayerAttack;
class PlayerMove;

struct PlayerSkin {
    FIELD(Ref<Object>, skinObject, nullptr);  // the body, with its attack component
    FIELD(Ref<SpriteRenderer>, skinRenderer, nullptr);
    FIELD(Ref<Animator>, skinAnimator, nullptr);
};

struct PlayerRuntimeServices {
    MANAGER(MonsterBookManager, MonsterBook);
    MANAGER(SwipeDetector, Input);
};

// How a hero's blow differs from its plain damage: more in the sum, a factor, and something on top.
struct DamageTerms {
    float bonus = 0, factor = 1;
    int flat = 0;
};

// A hero. One object for each PlayerType stands in the scene, one of them is current. Every statistic is worked out
// anew each time it is asked for.
class Player : public Character {
public:
    Player();
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void Init() override;

    // ---- Statistics (Player_Statistics.cpp) ----
    int GetDamage() override;
    float GetAttackDelay() override;
    float GetShieldRate() override;
    virtual int GetMaxHP();
    virtual float GetTotalAttackSpeedRate(float additionalBonus = 0);
    virtual float GetMoveSpeed();             // cells per second
    virtual float GetSkillTime();             // s, to charge the skill
    virtual float GetVampireRate();
    virtual DamageTerms Damage() const { return {}; }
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

    // ---- HP, shield, levels (Player.cpp) ----
    using Character::HP;
    using Character::Shield;
    void HP(int value) override;
    void SetHP(int value) override;
    void Shield(int value) override;
    void SetShield(int value) override;
    void HPCheck() override;
    void HPDecrease() override;
    void Drop() override;
    void PlayerHPSetting();                   // the display follows
    virtual void LevelInit();
    virtual void PassiveAlterA();
    virtual void PassiveAlterB();
    virtual void UltimateSkillA() {}
    virtual void UltimateSkillB() {}
    void SetSkin(int index);
    void SetShacklesSortingLayer(std::string_view layer);
    void SetShacklesSortingOrder(int order);
    Color GetHideColor() const;
    Color GetOriginFromHideColor() const;
    void AngelWingMovement();
    void StopAngelWingMovement();
    Routine BackAttacked();

    const PlayerData& Data() const;           // of content/records, by its type
    FIELD(PlayerType, playerType);
    FIELD(std::vector<PlayerSkin>, playerSkins, {});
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
    FIELD(Ref<Object>, revengeFire, nullptr);
    FIELD(Ref<Object>, glory, nullptr);

    int levelPlusShield = 0, levelPlusHP = 0, skinIndex = 0;
    float LevelAttackSpeedBonus = 0, LevelMoveSpeedBonus = 0, LevelCastingSpeedBonus = 0;
    float totalShieldRate = 0, totalVampireRate = 0;  // as last worked out, without their caps
    float skillTime = 1, lightScale = 1;
    bool isHide = false;                      // monsters don't see it
    bool isMoveable = true, isAttackable = true;  // the two locks of its actions
    bool isReverse = false, skillOn = false, slideOn = false;
    float reverseTimer = 0;                   // s
    int curHideTurn = 0;                      // steps left hidden
    Ref<Enemy> attackedEnemy;                 // that hit it last
    RoutineHandle poisonDebuff;
    Ref<PlayerMove> thisPlayerMove;
    Ref<PlayerAttack> thisPlayerAttack;       // of the skin in use
    PlayerRuntimeServices playerServices;

protected:
    virtual void OnInit() {}                  // what makes this hero itself

private:
    Sequence angelWingFlight;
};
