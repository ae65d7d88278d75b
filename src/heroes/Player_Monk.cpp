#include "bosses/Boss.h"
#include "characters/HeroAttack.h"
#include "characters/Hits.h"
#include "characters/SkillCharge.h"
#include "combat/Effects.h"
#include "data/MonsterTypes.h"
#include "enemies/Enemy.h"
#include "enemies/MonsterTraits.h"
#include "world/ObjectPoolManager.h"

namespace {

// Strikes in rhythm: the third blow fells. His charge is a guard, and what it blocks he gives back twentyfold.
class Player_Monk : public Player {
public:
    void OnEnabled() override;
    void FrameTick(float deltaTime) override;
    void AnimaitonAttackSpeedInit() override;
    DamageTerms Damage() const override { return {.factor = comboCount < 2 ? 1 : static_cast<float>(combo3DamageRate)}; }
    bool Guards(Vec2 from, int damage) override;
    void StartAfresh(Afresh why) override;
    void RaiseGuard(bool isUp);
    bool CountsThird();                        // another blow: was it the third in time?

    FIELD(float, koAttackClipLength, 0.417f);  // s
    FIELD(float, guardTime, 0.5f);             // s, to give a blow back
    FIELD(float, combo1Time, 1);               // s, from the first blow to the second,
    FIELD(float, combo2Time, 0.5f);            // and to the third
    FIELD(int, combo3DamageRate, 3);
    FIELD(int, windAttackDamageRate, 3);
    FIELD(Ref<Object>, guardSign, nullptr);    // before him, while he guards
    bool guard = false;
    int guardDamage = 0;                       // of the blow that he blocked last
    float guardTimer = 0, comboTimer = 0;      // s left
    int comboCount = 0;
};

void Player_Monk::OnEnabled() {
    Player::OnEnabled();
    RaiseGuard(false);
    guardDamage = comboCount = 0;
    guardTimer = comboTimer = 0;
}

void Player_Monk::RaiseGuard(bool isUp) {
    guard = isUp;
    guardSign->SetActive(isUp);
    guardSign->LocalRotation(TurnTo(Direction()));
}

void Player_Monk::FrameTick(float deltaTime) {
    Player::FrameTick(deltaTime);
    auto runsOut = [deltaTime](float& timer) { return timer > 0 && (timer = std::max(timer - deltaTime, 0.0f)) == 0; };
    if (runsOut(guardTimer)) guardDamage = 0;
    if (runsOut(comboTimer)) comboCount = 0;
}

void Player_Monk::AnimaitonAttackSpeedInit() {
    Player::AnimaitonAttackSpeedInit();
    if (CanUpdateAnimatorParameters()) thisAnimator->SetFloat("KOAttackSpeed", koAttackClipLength / GetAttackDelay());
}

bool Player_Monk::Guards(Vec2 from, int damage) {
    const Vec2 way = from - ThisObject().Position();
    const float ahead[] = {way.y, -way.y, -way.x, way.x};  // up, down, left, right
    if (!guard || Int(Direction()) > Int(::Direction::Right) || ahead[Int(Direction())] <= 0) return false;
    ShowGuard(*this);
    guardDamage = damage;
    guardTimer = guardTime;
    return true;
}

void Player_Monk::StartAfresh(Afresh why) {
    if (why != Afresh::OldChosen) EndOwnGlass();
}

bool Player_Monk::CountsThird() {
    if (comboCount == 0) comboTimer = combo1Time;
    else if (comboCount == 1) comboTimer = combo2Time;
    return ++comboCount == 3;
}

class Player_Monk_Attack : public AttackOf<Player_Monk> {
public:
    void Attack(Character& target, int damage) override;
    void SkillAttack(Character& target) override;
    void BumpStarts() override { if (hero->comboCount == 2) hero->thisAnimator->Play("KO"); }
    void SkillChargeStart(Direction way) override;
    ChargeSign ChargeGrows(float pressed, int& step, float& fill) override;
    void SkillChargeEnd() override;
    void SkillAcitve() override { if (hero->guardTimer > 0) HeroAttack::SkillAcitve(); }

protected:
    void CastSkill() override;
    bool IsMetOnItsWay(const Enemy& foe) const override { return foe.enemyType == MonsterType::WhiteKnightGeneral || HeroAttack::IsMetOnItsWay(foe); }
    void BeforeBlow(Character& target, Blow& blow) override;

private:
    Routine Guard();
    void WindAttack(Character& target);
    RoutineHandle guarding;
    bool fells = false;                        // this blow does
    int reflectDamage = 0;
};

// ---- Three blows ----

// No boss, also where he isn't the lord of the hall, as in a wave.
static bool IsFellable(const Character& target) {
    const Ref<Enemy> foe = target.thisEnemy;
    return foe && !foe->isBoss && !foe.As<Boss>() && TraitsOf(foe->enemyType).isFellable && foe->enemyType != MonsterType::XmasTree;
}

void Player_Monk_Attack::Attack(Character& target, int damage) {
    const bool isThird = hero->CountsThird();
    fells = isThird && IsFellable(target);
    if (fells) hero->comboCount = 0;
    Strike(target, {.damage = damage});
    if (isThird) hero->comboCount = 0, hero->comboTimer = 0;
}

void Player_Monk_Attack::BeforeBlow(Character& target, Blow&) {
    if (!std::exchange(fells, false)) return;
    const Vec2 place = target.ThisObject().Position();
    if (hero->HasUltimateB()) hero->WearGlass(5);
    target.FinishOff();
    StealLife(*hero, place);
    services.ObjectPools->PopFromPool(Particles::KO, place);
}

// ---- The guard ----

void Player_Monk_Attack::SkillChargeStart(Direction way) {
    HeroAttack::SkillChargeStart(way);
    hero->guardTimer = 0;
}

ChargeSign Player_Monk_Attack::ChargeGrows(float pressed, int& step, float& fill) {
    const ChargeSign sign = HeroAttack::ChargeGrows(pressed, step, fill);
    if (sign == ChargeSign::Full) guarding = Start(Guard());
    return sign;
}

Routine Player_Monk_Attack::Guard() {
    hero->RaiseGuard(true);
    co_await Seconds(1);
    hero->thisAnimator->SetBool("Charge", false);
    hero->RaiseGuard(false);
    hero->guardTimer = 0;
    ThrowSpear();
}

void Player_Monk_Attack::SkillChargeEnd() {
    HeroAttack::SkillChargeEnd();
    guarding.Stop();
    hero->RaiseGuard(false);
}

void Player_Monk_Attack::CastSkill() {
    HeroAttack::CastSkill();
    if (Target) reflectDamage = hero->guardDamage;
    if (hero->HasUltimateA()) Gust(hero->Direction(), Particles::WindBreak, [this](Character& foe) { WindAttack(foe); });
}

void Player_Monk_Attack::SkillAttack(Character& target) {
    constexpr int times = 20;
    if (hero->Level() >= 3) SkillNova(target);
    Strike(target, Blow::OfSkill(std::exchange(reflectDamage, 0) * times));
}

void Player_Monk_Attack::WindAttack(Character& target) {
    Strike(target, {.damage = hero->GetDamage() * hero->windAttackDamageRate, .frenzyOrb = false, .iceSword = false, .pet = false});
}

COMPONENT(Player_Monk);
COMPONENT(Player_Monk_Attack);

}  // namespace
