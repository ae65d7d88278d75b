#include "characters/Player.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/SynergyTypes.h"
#include "dungeon/GridManager.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "framework/MyMath.h"
#include "meta/ArtifactManager.h"
#include "meta/MonsterShopManager.h"
#include "meta/PriestManager.h"
#include "meta/TreasureManager.h"
#include "world/Pet.h"

using MyMath::CeilToInt;

bool Player::LivesOnOnePoint() const {
    return services.Buffs->Has(AlterType::DevilPledge) || services.Buffs->Has(AlterType::AngelicDevotion) || services.Buffs->Has(SynergyType::PhoenixFeather);
}

bool Player::IsOnLastLeaf() const {
    return services.Buffs->Has(AlterType::LastLeaf) && hp <= services.Buffs->Data().lastLeafHp && shield == 0;
}

int Player::GetMaxHP() const {
    const int least = FightsOnShield() ? 0 : 1;
    if (LivesOnOnePoint()) return least;
    const int sum = MaxHP + levelPlusHP + services.Buffs->PlusMaxHP() + services.Priest->PlayerHP + services.Treasures->PlusHP +
                    (FightsOnShield() ? 0 : services.MonsterShop->purchaseHP);
    return sum >= 1 ? sum : least;
}

// ---- Damage: flat attack, times a rate, plus something past the rate; rounded up once, at the end ----

int Player::GetDamage() {
    const DamageTerms terms = Damage();
    return CalculateAttackDamage(terms.bonus, terms.factor, terms.flat);
}

int Player::CalculateAttackDamage(float additionalAttackDamageBonus, float damageCoefficient, int flatDamageAfterBaseRate) {
    return CalculateAttackDamageFromFlat(CalculateFlatAttackDamage(), additionalAttackDamageBonus, damageCoefficient,
                                         flatDamageAfterBaseRate, services.Arcade->ArcadeStoneArtifactStatRate, true);
}

float Player::CalculateFlatAttackDamage() {
    return CalculateFlatAttackDamage(true, true, services.Arcade->ArcadeStoneArtifactStatRate, true);
}

float Player::CalculateFlatAttackDamage(bool includeArcadeAttackDamage, bool includePetAttackDamage, float artifactStatRate,
                                        bool includePriestAttackDamage) {
    const auto& artifacts = *services.Artifacts;
    float flat = static_cast<float>(artifacts.artifactAttack + artifacts.stoneAttack) * artifactStatRate +
                 static_cast<float>(AttackDamage + AttackDamagePlus + services.Buffs->GetAttackDamage());
    if (includeArcadeAttackDamage) flat += static_cast<float>(services.Arcade->GetAttackDamage());
    if (auto pet = services.Game->CurPet(); pet && includePetAttackDamage) flat += static_cast<float>(pet->AttackPlus);
    if (includePriestAttackDamage && services.Grid->IsInAbyss()) flat += static_cast<float>(services.Priest->AttackDamage);
    return flat;
}

float Player::CalculateConditionalAttackDamageBonus(float bossArtifactStatRate) {
    float bonus = IsOnLastLeaf() ? services.Buffs->Data().lastLeafDamageRate - 1 : 0;
    if (services.Grid->isBossMap) bonus += services.Artifacts->stoneBossDamageRate * bossArtifactStatRate;
    return bonus;
}

float Player::CalculateAdditiveAttackDamageRate(float additionalAttackDamageBonus) {
    return CalculateAdditiveAttackDamageRate(additionalAttackDamageBonus, services.Arcade->ArcadeStoneArtifactStatRate);
}

float Player::CalculateAdditiveAttackDamageRate(float additionalAttackDamageBonus, float bossArtifactStatRate) {
    return CalculateConditionalAttackDamageBonus(bossArtifactStatRate) +
           (services.Buffs->AttackDamageRate + additionalAttackDamageBonus);
}

int Player::CalculateAttackDamageFromFlat(float flatAttackDamage, float additionalAttackDamageBonus, float damageCoefficient,
                                          int flatDamageAfterBaseRate, float bossArtifactStatRate, bool capAtMaximum) {
    constexpr float tolerance = 1e-6f;
    float damage = CalculateAdditiveAttackDamageRate(additionalAttackDamageBonus, bossArtifactStatRate) * flatAttackDamage +
                   (CalculateConditionalAttackDamageBonus(bossArtifactStatRate) + 1) * static_cast<float>(flatDamageAfterBaseRate);
    if (std::abs(damageCoefficient - 1) > tolerance * std::max(1.0f, std::abs(damageCoefficient)))
        damage = MyMath::Ceil(damage) * damageCoefficient;
    return FinalizeAttackDamage(damage, capAtMaximum);
}

int Player::FinalizeAttackDamage(float damage, bool capAtMaximum) {
    constexpr int most = 99999;
    if (services.Buffs->ContractOn) return 0;
    const int whole = CeilToInt(damage);
    return std::max(capAtMaximum ? std::min(whole, most) : whole, 1);
}

// ---- Speeds. Factors lie around 1 and rates around 0, so a factor counts with what it has above 1. ----

float Player::GetTotalAttackSpeedRate(float additionalBonus) {
    constexpr float least = 0.1f;
    auto pet = services.Game->CurPet();
    auto& arcade = *services.Arcade;
    return std::max(1 + LevelAttackSpeedBonus + additionalBonus + (services.Buffs->PlusAttackDelayRate - 1) +
                        (arcade.ArcadeAttackSpeedPlus - 1) + (pet ? pet->AttackDelayRate - 1 : 0) +
                        (arcade.arcadeStoneStatAttackDelayCal(services.Artifacts->stoneAttackSpeed) - 1),
                    least);
}

float Player::AttackSpeedRateOfMode(float additionalBonus) {
    const auto& arcade = *services.Arcade;
    const auto pet = services.Game->CurPet();
    const float stones = services.Artifacts->stoneAttackSpeed;
    float rate = 1 + LevelAttackSpeedBonus + additionalBonus + (services.Buffs->PlusAttackDelayRate - 1);
    if (arcade.PlaysWaves()) rate += arcade.ArcadeAttackSpeedPlus - 1 + arcade.arcadeStoneStatAttackDelayCal(stones) - 1;
    else if (!arcade.PlaysArcade()) rate += (pet ? pet->AttackDelayRate - 1 : 0) + stones - 1;
    return std::max(rate, 0.1f);
}

float Player::GetAttackDelay() { return CalculateAttackDelay(0, 0.1f); }

float Player::CalculateAttackDelay(float additionalAttackSpeedBonus, float minimumDelay) {
    return std::max(AttackDelayTime / GetTotalAttackSpeedRate(additionalAttackSpeedBonus), minimumDelay);
}

float Player::GetMoveSpeed() {
    constexpr float most = 10;
    auto pet = services.Game->CurPet();
    const auto& buffs = *services.Buffs;
    const auto& artifacts = *services.Artifacts;
    const float rate = 1 + LevelMoveSpeedBonus + buffs.PlusMoveSpeedRate + services.Arcade->ArcadeMoveSpeedPlus + (pet ? pet->MoveSpeedRate : 0) +
                       (artifacts.artifactMoveSpeed + artifacts.stoneMoveSpeed) * services.Arcade->ArcadeStoneArtifactStatRate;
    return std::min(MoveSpeed * rate, most);
}

float Player::GetSkillTime() { return CalculateSkillTime(skillTime); }

float Player::CalculateSkillTime(float baseSkillTime) {
    auto pet = services.Game->CurPet();
    const float rate = 1 + LevelCastingSpeedBonus + (1 - services.Buffs->SkillTimeRate) + (pet ? 1 - pet->SkillTimeRate : 0);
    return std::max(baseSkillTime / std::max(rate, 0.1f), 0.2f);
}

// ---- Chances, in percent ----

float Player::GetShieldRate() {
    auto pet = services.Game->CurPet();
    const auto& buffs = *services.Buffs;
    const auto& artifacts = *services.Artifacts;
    totalShieldRate = services.Treasures->PlusShieldRate +
                      (ShieldRate + buffs.ShieldRate + buffs.ThornShieldRate + buffs.FortressShieldRate +
                       (artifacts.stoneDefenseRate + static_cast<float>(artifacts.artifactDefenseRate)) *
                           services.Arcade->ArcadeStoneArtifactStatRate) +
                      (pet ? pet->PlusShieldRate : 0) + PlusShieldRate();
    return std::min(totalShieldRate, services.Game->maxShieldRate);
}

float Player::GetVampireRate() {
    auto pet = services.Game->CurPet();
    totalVampireRate = VampireRate + services.Buffs->VampireRate + (pet ? pet->VampireRate : 0) +
                       services.Artifacts->stoneVampireRate * services.Arcade->ArcadeStoneArtifactStatRate;
    return std::min(totalVampireRate, mostLifeSteal);
}

// ---- The animator keeps pace: one step or blow of the picture lasts as long as the real one ----

bool Player::CanUpdateAnimatorParameters() const {
    return thisAnimator && thisAnimator->IsActiveAndEnabled() && !thisAnimator->controller.empty();
}

void Player::AnimaitonSpeedInit() {
    if (!CanUpdateAnimatorParameters()) return;
    AnimaitonMoveSpeedInit();
    AnimaitonAttackSpeedInit();
}

void Player::AnimaitonMoveSpeedInit() {
    constexpr float jumpClipLength = 0.717f;  // s, of a step at speed 1
    if (CanUpdateAnimatorParameters()) thisAnimator->SetFloat("MoveSpeed", jumpClipLength * GetMoveSpeed());
}

static bool IsAttackClip(const Animator::Clip& clip) {
    std::string name = clip.name;
    std::ranges::transform(name, name.begin(), [](unsigned char letter) { return static_cast<char>(std::tolower(letter)); });
    return name.find("attack") != name.npos && clip.name.find("Skill") == clip.name.npos;
}

void Player::AnimaitonAttackSpeedInit() {
    constexpr float attackClipLength = 0.35f;  // s, where there is no such clip
    if (!CanUpdateAnimatorParameters()) return;
    const auto clips = thisAnimator->Clips();
    const auto clip = std::ranges::find_if(clips, IsAttackClip);
    thisAnimator->SetFloat("AttackSpeed", (clip != clips.end() ? clip->length : attackClipLength) / GetAttackDelay());
}
