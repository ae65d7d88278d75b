#include "characters/FollowCamera.h"
#include "characters/HeroAttack.h"
#include "characters/HeroTokens.h"
#include "combat/Effects.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

namespace {

// Gathers a charge each second that he does nothing. A blow spends some of them on a bolt through the whole line, his
// skill all at once.
class Player_LightningMage : public Player {
public:
    void OnDisabled() override;
    void FrameTick(float deltaTime) override;
    DamageTerms Damage() const override { return {.bonus = dischargeDamageRate * static_cast<float>(discharged)}; }
    float PlusShieldRate() override { return dischargeShieldRate * static_cast<float>(discharged); }
    void StartAfresh(Afresh) override { tokens->Count(0); }
    Routine Discharge();                     // what his skill spent makes him stronger for a while

    FIELD(std::vector<Particles>, SkillSkinType, {Particles::ThunderStrike});
    FIELD(int, maxLightningCount, 5);
    FIELD(float, lightningDamageRate, 2);    // of a bolt
    FIELD(float, dischargeTime, 3);          // s
    FIELD(float, dischargeDamageRate, 0.1f); // for each charge
    FIELD(float, dischargeShieldRate, 5);    // percent, for each charge
    FIELD(Ref<Object>, lightningDischarge, nullptr);

private:
    void EndDischarge();
    float chargeTimer = 0;                   // s, towards the next charge
    int discharged = 0;
};

class Player_LightningMage_Attack : public AttackOf<Player_LightningMage> {
public:
    void OnHit(Ref<Character> target) override;
    const char* Lacks() const override { return hero->Tokens() > 0 ? nullptr : "LightningMage_Lacks"; }

private:
    void CastSkill() override;
    Routine PlaySkill() override;
    void Thunder(std::initializer_list<float> turns) const;
};

COMPONENT(Player_LightningMage);
COMPONENT(Player_LightningMage_Attack);

void Player_LightningMage::FrameTick(float deltaTime) {
    Player::FrameTick(deltaTime);
    if (!services.Game->FloorStart() || skillGauge->IsActive()) return;
    constexpr float chargeTime = 1;
    const bool gathers = isAttackable && Tokens() < maxLightningCount;
    chargeTimer = gathers ? chargeTimer + deltaTime : 0;
    if (chargeTimer < chargeTime) return;
    chargeTimer -= chargeTime;
    tokens->Count(Tokens() + 1);
}

Routine Player_LightningMage::Discharge() {
    discharged = Tokens();
    tokens->Count(0);
    lightningDischarge->SetActive(true);
    services.ObjectPools->PopFromPool(Particles::AttackDefenceUp, ThisObject().Position());
    co_await Seconds(dischargeTime);
    EndDischarge();
}

void Player_LightningMage::EndDischarge() {
    discharged = 0;
    lightningDischarge->SetActive(false);
}

void Player_LightningMage::OnDisabled() {
    EndDischarge();
    Player::OnDisabled();
}

// ---- His blows ----

void Player_LightningMage_Attack::Thunder(std::initializer_list<float> turns) const {
    for (float turn : turns) {
        const Ref<Object> bolt = services.ObjectPools->PopFromPool(hero->OfSkin(hero->SkillSkinType), hero->ThisNode->position + Vec2{0, 0.3f});
        if (bolt) bolt->Rotation(turn);
    }
    services.Sound->PlayOneShotSFX(services.Sound->lightningMageThunderSFX);
}

void Player_LightningMage_Attack::OnHit(Ref<Character> target) {
    const int held = hero->Tokens();
    if (held < 1) return HeroAttack::OnHit(target);
    const bool isAll = hero->HasUltimateA();
    const float rate = isAll ? static_cast<float>(held) : hero->lightningDamageRate;
    hero->tokens->Count(held - 3);
    Thunder({TurnTo(hero->Direction())});
    const auto isFirst = [first = target->ThisNode](const Node& cell) { return &cell == first.get(); };
    const auto isMet = [line = Ahead(hero->ThisNode, hero->Direction()), isFirst](const Node& cell) {
        return line(cell) || isFirst(cell);  // who fills two cells may be struck on the other one
    };
    const auto strike = [&](Character& foe) {
        Strike(foe, {.damage = MyMath::CeilToInt(rate * static_cast<float>(hero->GetDamage())), .frenzyOrb = false, .iceSword = false});
    };
    StrikeAll(isMet, attackCheckLayer, strike);
    StrikeAll(isFirst, attackCheckLayer, strike, Ghosts | AskGhosts);  // it passes through all others
}

void Player_LightningMage_Attack::CastSkill() {
    const NodeRef& here = hero->ThisNode;
    const bool isStar = hero->HasUltimateB();
    services.ObjectPools->PopFromPool(Particles::Blink, here->position);
    services.FollowCamera->Shake(Int(ShakeType::Attack));
    Thunder({45, 135, 225, 315});
    if (isStar) Thunder({0, 90, 180, 270});
    const Area slanting = Diagonals(here), straight = RowAndColumn(here);
    StrikeAll([&](const Node& cell) { return slanting(cell) || (isStar && straight(cell)); }, skillCheckLayer, [&](Character& foe) {
        const float damage = hero->skillDamageRate * static_cast<float>(hero->GetDamage() * hero->Tokens());
        Strike(foe, Blow::OfSkill(MyMath::CeilToInt(damage)));
    });
}

Routine Player_LightningMage_Attack::PlaySkill() {
    hero->Stop(NAME_OF(Player_LightningMage, Discharge));  // of the skill before
    hero->Start(hero->Discharge());                        // this one has struck by now
    return HeroAttack::PlaySkill();
}

}  // namespace
