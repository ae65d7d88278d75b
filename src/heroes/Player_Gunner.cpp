#include "characters/HeroAttack.h"
#include "characters/Hits.h"
#include "characters/Projectile.h"
#include "characters/SwipeDetector.h"
#include "combat/Shots.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

namespace {

class Player_Gunner : public Player {
public:
    void OnInit() override { EndStreak(), ShowAim(); }
    void FrameTick(float deltaTime) override;
    DamageTerms Damage() const override { return {.bonus = (IsInStreak() ? streakDamageRate : 1) * (IsAiming() ? aimDamageRate : 1) - 1}; }
    float GetAttackDelay() override { return CalculateAttackDelay(RapidFireAttackSpeedBonus, 0.1f); }
    float GetTotalAttackSpeedRate(float additionalBonus) override { return AttackSpeedRateOfMode(additionalBonus); }

    void AimSkill();                               // she killed: for a while she can't miss
    bool IsAiming() const { return skillActiveTimer > 0; }
    void CountShot();                              // of those that she fires in one go
    void EndStreak();

    FIELD(std::vector<Projectiles>, AttackProjectilesType, {Projectiles::Projectile_GunnerSlug});  // by skin
    FIELD(int, AttackProjectilesSpeed, 10);        // cells per second
    FIELD(float, skillActiveTime, 1);              // s
    FIELD(float, streakDamageRate, 1);             // once she fires as fast as she can
    FIELD(float, aimDamageRate, 1);                // while she aims
    FIELD(Ref<Object>, skillCooldown, nullptr);    // the rest of that time, from its left end
    FIELD(Ref<Object>, aimBuffParticle, nullptr);

private:
    bool IsInStreak() const { return AttackCount >= fullStreak; }
    void ShowAim();

    static constexpr int fullStreak = 11;          // shots
    float skillActiveTimer = 0, RapidFireAttackSpeedBonus = 0;
    int AttackCount = 0;
};

class Player_Gunner_Attack : public AttackOf<Player_Gunner> {
public:
    void OnFire(Ref<Character>) override;
    bool Shoots() const override { return true; }
    void AttackStop() override { hero->EndStreak(); }
    bool NeverMisses() const override { return missProjectile; }
    void ShotAimed(bool hasMissed) override { missProjectile = hasMissed; }
    void ShotKills() override { hero->AimSkill(); }
    bool IsPlainShot(const Projectile& shot) const override { return shot.projectilesType == hero->OfSkin(hero->AttackProjectilesType); }

private:
    bool missProjectile = false;                   // her last shot missed: the next will not
};

COMPONENT(Player_Gunner);
COMPONENT(Player_Gunner_Attack);

}  // namespace

// ---- Each second shot of a streak comes sooner, until she fires half again as fast ----

void Player_Gunner::CountShot() {
    if (!services.Input->isLongDistanceAttack) return EndStreak();
    ++AttackCount;
    RapidFireAttackSpeedBonus = 0.1f * static_cast<float>(std::min((AttackCount - 1) / 2, 5));
    AnimaitonAttackSpeedInit();
    if (IsInStreak() && streakDamageRate > 1) services.ObjectPools->PopFromPool(Particles::AttackUp, ThisObject().Position());
    if (AttackCount == fullStreak) ThrowSpear();
}

void Player_Gunner::EndStreak() {
    AttackCount = 0;
    RapidFireAttackSpeedBonus = 0;
    AnimaitonAttackSpeedInit();
}

void Player_Gunner_Attack::OnFire(Ref<Character>) {
    hero->CountShot();
    Shoot(hero->OfSkin(hero->AttackProjectilesType), hero->ThisNode, hero->Direction(),
          {.damage = hero->GetDamage() + FrenzyOrb(), .speed = hero->AttackProjectilesSpeed, .accuracy = hero->IsAiming() ? 100 : hero->Accuracy,
           .distance = static_cast<float>(hero->AttackDistance), .isOwn = true});
    EndBlow();
}

// ---- Sure aim ----

void Player_Gunner::AimSkill() {
    skillActiveTimer = skillActiveTime;
    services.Sound->PlayOneShotSFX(services.Sound->playerSkill, playerType);
    if (aimDamageRate > 1) services.ObjectPools->PopFromPool(Particles::AttackUp, ThisObject().Position());
    ShowAim();
}

void Player_Gunner::FrameTick(float deltaTime) {
    Player::FrameTick(deltaTime);
    if (!IsAiming()) return;
    skillActiveTimer -= deltaTime;
    ShowAim();
}

void Player_Gunner::ShowAim() {
    for (auto& sign : {skillCooldown, aimBuffParticle})
        if (sign) sign->SetActive(IsAiming() && ExistHP());
    if (skillCooldown) skillCooldown->LocalScale({std::max(skillActiveTimer, 0.0f) / skillActiveTime, 1});
}
