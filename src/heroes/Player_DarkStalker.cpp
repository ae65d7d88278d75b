#include "characters/HeroAttack.h"
#include "characters/HeroTokens.h"
#include "characters/Hits.h"
#include "characters/PlayerMove.h"
#include "characters/Projectile.h"
#include "characters/SkillCharge.h"
#include "characters/SwipeDetector.h"
#include "combat/BuffDebuffManager.h"
#include "combat/Effects.h"
#include "combat/Shots.h"
#include "enemies/Enemy.h"
#include "engine/Clock.h"
#include "heroes/SecondShadow.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

namespace {

struct ChargeProjectiles {
    FIELD(std::vector<Projectiles>, ProjectileTypes,
          {Projectiles::Projectile_DarkbulletLv1, Projectiles::Projectile_DarkbulletLv2, Projectiles::Projectile_DarkbulletLv3});
};

class Player_DarkStalker : public Player {
public:
    void OnEnabled() override;
    void OnDisabled() override;
    DamageTerms Damage() const override { return {.bonus = chargeDamageRate}; }
    void ChargeBuffCheck();
    void EndSlowTime() { Stop(NAME(SlowTime)); }
    void Hide(float hideTime);                     // s

    float chargeDamageRate = 0;                    // his damage is added so many times more
    FIELD(float, chargeDamageRateMax, 5);
    FIELD(float, chargeDamageRateUnit, 1);         // gained each second
    FIELD(float, chargeTimeScale, 1);              // how fast time runs meanwhile
    FIELD(bool, sendsDarkWave, false);             // with a charged shot
    FIELD(bool, isStatic, false);                  // from whom it hits, lightning leaps on
    FIELD(float, staticDamageRate, 1);
    FIELD(float, killHideTime, 0);                 // s, after a kill
    FIELD(float, hideCheckTime, 5);                // s of standing still, after which nobody sees him
    FIELD(float, hideTime, 10);                    // s
    FIELD(std::vector<Projectiles>, AttackProjectilesType, {Projectiles::Projectile_Darkbullet});  // by skin
    FIELD(std::vector<ChargeProjectiles>, ChargeProjectilesType, {ChargeProjectiles{}});           // by skin, three grades each
    FIELD(std::vector<Particles>, SkillParticlesType, {Particles::DarkStaticEffect});
    FIELD(int, AttackProjectilesSpeed, 10);        // cells per second

private:
    void Charge(float rate);
    bool IsCharging() const { return !IsMoving() && services.Input->SkillPressTimer() > 0; }
    WaitFor LastStep() const { return While([this] { return IsMoving(); }); }  // in which a thumb on the pad begins already
    Routine ChargeBuffCheckCoroutine();
    Routine SlowTime();
    Routine HideCheck();
    Routine HideCoroutine(float hideTime);
};

class Player_DarkStalker_Attack : public AttackOf<Player_DarkStalker> {
public:
    void OnFire(Ref<Character>) override;
    void OnSkillFire(Ref<Character>) override;
    bool Shoots() const override { return true; }
    void ShotMeets(Projectile& shot, Enemy& enemy, const NodeRef& place) override;
    void ShotKills() override { if (hero->killHideTime > 0) hero->Hide(hero->killHideTime); }
    bool IsPlainShot(const Projectile& shot) const override;
    void SkillChargeStart(Direction way) override;
    void SkillChargeEnd() override;
    ChargeSign ChargeGrows(float pressed, int& step, float& fill) override;
    bool CastsEarly() const override { return true; }

protected:
    bool BreaksOff() const override { return false; }  // or he would shoot far faster than he strikes
    void CastSkill() override {
        hero->thisPlayerMove->TryActivateFireSword();
        ShadowStrikes(*hero);
    }
    Spear ThrowsSpear() const override { return Spear::Never; }

private:
    const std::vector<Projectiles>& Grades() const { return hero->OfSkin(hero->ChargeProjectilesType).ProjectileTypes; }
    int GradeOf(const Projectile& shot) const;     // -1: none of them
    void ShootThrough(Projectiles kind, int damage);
    void SendDarkWave();
};

COMPONENT(Player_DarkStalker);
COMPONENT(Player_DarkStalker_Attack);

}  // namespace

// ---- While he charges, his damage grows ----

void Player_DarkStalker::ChargeBuffCheck() {
    Stop(NAME(ChargeBuffCheckCoroutine));
    Start(ChargeBuffCheckCoroutine());
    if (chargeTimeScale < 1) Start(SlowTime());
}

Routine Player_DarkStalker::ChargeBuffCheckCoroutine() {
    constexpr float afterglow = 0.5f;              // s: the shot that he lets go still has it
    Charge(0);
    if (IsMoving()) co_await LastStep();
    for (; IsCharging(); co_await Seconds(0.1)) {
        const float seconds = services.Input->SkillPressTimer() / Clock::timeScale;
        const float reached = std::min(chargeDamageRateUnit * std::floor(seconds), chargeDamageRateMax);
        if (chargeDamageRate >= reached) continue;
        Charge(reached);
        services.ObjectPools->PopFromPool(Particles::AttackUp, ThisObject().Position());
    }
    co_await Seconds(afterglow);
    Charge(0);
}

void Player_DarkStalker::Charge(float rate) {
    chargeDamageRate = rate;
    tokens->Count(static_cast<int>(rate));
}

Routine Player_DarkStalker::SlowTime() {
    struct Slowness {                              // ends with him, too
        ~Slowness() { if (Clock::timeScale == scale) Clock::timeScale = 1; }
        float scale;
    } const slowness{chargeTimeScale};
    if (IsMoving()) co_await LastStep();
    for (; IsCharging(); co_await Seconds(0.1))
        if (Clock::timeScale == 1) Clock::timeScale = slowness.scale;
}

void Player_DarkStalker_Attack::SkillChargeStart(Direction way) {
    hero->ChargeBuffCheck();
    HeroAttack::SkillChargeStart(way);
}

void Player_DarkStalker_Attack::SkillChargeEnd() {
    hero->EndSlowTime();                           // at once: only at its usual pace can the game be paused
    HeroAttack::SkillChargeEnd();
}

ChargeSign Player_DarkStalker_Attack::ChargeGrows(float pressed, int& step, float& fill) {
    constexpr float steps[] = {1, 5};
    fill = ChargeFill(pressed / Clock::timeScale, hero->chargeDamageRateMax / hero->chargeDamageRateUnit);
    if (step > 1 || hero->chargeDamageRate < steps[step]) return ChargeSign::None;
    return ++step > 1 ? ChargeSign::Full : ChargeSign::Step;
}

// ---- Nobody sees him who stands still ----

void Player_DarkStalker::OnEnabled() {
    Player::OnEnabled();
    Charge(0);
    Start(HideCheck());
}

void Player_DarkStalker::OnDisabled() {
    Reveal();
    Player::OnDisabled();
}

Routine Player_DarkStalker::HideCheck() {
    // Steps interrupt the time that he has stood, they don't take it away.
    for (float stayTimer = 0;;) {
        co_await NextFrame;
        const bool isStill = !IsMoving() && services.Input->SkillPressTimer() == 0;
        if (!isStill || isHide || !ExistHP() || !IsInFight()) continue;
        stayTimer += Clock::delta;
        if (stayTimer < hideCheckTime) continue;
        stayTimer = 0;
        Hide(hideTime);
    }
}

void Player_DarkStalker::Hide(float seconds) {
    Stop(NAME(HideCoroutine));
    Start(HideCoroutine(seconds));
}

Routine Player_DarkStalker::HideCoroutine(float seconds) {
    if (!IsInFight()) co_await Until([this] { return IsInFight(); });
    curHideTurn = 0;                               // no steps of another's cloud count any more
    Player::Hide(0);
    co_await Seconds(seconds);
    BeSeen();
}

// ---- His shots pierce everybody ----

void Player_DarkStalker_Attack::ShootThrough(Projectiles kind, int damage) {
    Shoot(kind, hero->ThisNode, hero->Direction(),
          {.damage = damage, .speed = hero->AttackProjectilesSpeed, .accuracy = hero->Accuracy, .isOwn = true, .isPierce = true});
    hero->BeSeen();
    EndBlow();
}

void Player_DarkStalker_Attack::OnFire(Ref<Character>) { ShootThrough(hero->OfSkin(hero->AttackProjectilesType), hero->GetDamage() + FrenzyOrb()); }

void Player_DarkStalker_Attack::OnSkillFire(Ref<Character>) {
    const float charge = hero->chargeDamageRate;
    const auto grade = std::min<std::size_t>(charge >= 5 ? 2 : charge >= 1 ? 1 : 0, Grades().size() - 1);
    services.Sound->PlayOneShotSFX(services.Sound->playerAttack, hero->playerType);
    ShootThrough(Grades().at(grade), hero->GetDamage() + (charge == 0 ? FrenzyOrb() : 0));
    if (hero->sendsDarkWave && charge >= 1) SendDarkWave();
}

void Player_DarkStalker_Attack::SendDarkWave() {
    const NodeRef centre = hero->ThisNode;
    Show(Particles::DarkWave, centre);
    for (auto [x, y] : {std::pair{0, 1}, {0, -1}, {-1, 0}, {1, 0}, {1, 1}, {1, -1}, {-1, 1}, {-1, -1}}) {
        const Foe foe = FoeAt(centre->GetNode(x, y));
        if (!foe || foe.isCore) continue;
        if (foe.enemy->IsAttackAble()) HurtByEffect(*foe.enemy, services.Buffs->Share(0.5f));
        services.Buffs->PalmLeafFan(*foe.enemy, centre);
    }
}

int Player_DarkStalker_Attack::GradeOf(const Projectile& shot) const {
    const auto found = std::ranges::find(Grades(), shot.projectilesType);
    return found == Grades().end() ? -1 : static_cast<int>(found - Grades().begin());
}

void Player_DarkStalker_Attack::ShotMeets(Projectile& shot, Enemy& enemy, const NodeRef&) {
    if (hero->isStatic && GradeOf(shot) >= 1)
        Unleash(enemy, {.most = 6, .rate = hero->staticDamageRate, .spark = hero->OfSkin(hero->SkillParticlesType)});
}

bool Player_DarkStalker_Attack::IsPlainShot(const Projectile& shot) const {
    return shot.projectilesType == hero->OfSkin(hero->AttackProjectilesType) || GradeOf(shot) >= 0;
}
