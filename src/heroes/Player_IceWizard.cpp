#include "characters/FollowCamera.h"
#include "characters/HeroAttack.h"
#include "engine/Clock.h"
#include "flow/ArcadeManager.h"
#include "framework/MyMath.h"
#include "heroes/OrbitSwords.h"

namespace {

// Every few blows swords of ice come to circle him; who keeps striking gets more of them. Once in each room he calls all
// at once, and is safe in ice himself meanwhile.
class Player_IceWizard : public Player {
public:
    void OnDisabled() override;
    int GetDamage() override;
    int Tokens() const override { return iceSwords->Out(); }
    void StartAfresh(Afresh) override { LeaveRoom(false); }
    void LeaveRoom(bool isForNextFloor) override;
    void Summon(int combo);                  // for the first, second or third time in a row

    FIELD(Ref<OrbitSwords>, iceSwords, nullptr);
    FIELD(Ref<Object>, iceAura, nullptr);    // his skill is ready
    FIELD(int, needHitCount, 3);             // blows
    FIELD(float, iceSwordDamageRate, 1.5f);  // of all four swords
    FIELD(float, passiveDamageDebuff, 0.7f); // of his blows
    int hitCount = 0, comboCount = 0;
};

class Player_IceWizard_Attack : public AttackOf<Player_IceWizard> {
public:
    bool MayCharge() const override { return !hero->isHide; }
    const char* Lacks() const override { return hero->iceAura->ActiveSelf() ? nullptr : "IceWizard_Lacks"; }

private:
    void BeforeBlow(Character&, Blow&) override;
    void BeginSkill() override;
    void CastSkill() override;
    Routine PlaySkill() override;
    void EndSkill() override;
};

COMPONENT(Player_IceWizard);
COMPONENT(Player_IceWizard_Attack);

int Player_IceWizard::GetDamage() {
    const ArcadeManager& arcade = *services.Arcade;
    if (arcade.PlaysRage()) return ArcadeManager::rageDamage;
    const float rate = arcade.ArcadeStoneArtifactStatRate;
    const float flat = CalculateFlatAttackDamage(arcade.PlaysWaves(), !arcade.PlaysWaves(), rate, !arcade.PlaysArcade());
    return CalculateAttackDamageFromFlat(flat, passiveDamageDebuff - 1, 1, 0, rate, false);
}

void Player_IceWizard::Summon(int combo) {
    constexpr int counts[] = {1, 2, 4};
    const float rates[] = {0.5f, 1, iceSwordDamageRate};
    comboCount = combo;
    const int damage = MyMath::CeilToInt(rates[combo - 1] * static_cast<float>(GetDamage()));
    iceSwords->Summon(counts[combo - 1], [damage] { return damage; }, 8, [this] { hitCount = comboCount = 0; });
}

void Player_IceWizard::LeaveRoom(bool) {
    iceAura->SetActive(true);
    iceSwords->Melt();
    comboCount = 0;
}

void Player_IceWizard::OnDisabled() {
    LeaveRoom(false);
    Player::OnDisabled();
}

// ---- His blows ----

void Player_IceWizard_Attack::BeforeBlow(Character&, Blow&) {
    if (++hero->hitCount < hero->needHitCount) return;
    hero->hitCount = 0;
    hero->Summon(std::min(hero->comboCount + 1, 3));
}

void Player_IceWizard_Attack::BeginSkill() {
    HeroAttack::BeginSkill();
    hero->iceAura->SetActive(false);
    hero->thisAnimator->Play("Skill");
    hero->isHide = hero->Frozen = hero->IsImmotal = true;
    hero->FrozenRenderer->ThisObject().SetActive(true);
}

void Player_IceWizard_Attack::CastSkill() {
    hero->Summon(3);
    services.FollowCamera->Shake(Int(ShakeType::Attack));
}

// He stays safe when another protection ends meanwhile.
Routine Player_IceWizard_Attack::PlaySkill() {
    for (const double end = Clock::time + 2; Clock::time < end; co_await NextFrame) hero->IsImmotal = true;
}

void Player_IceWizard_Attack::EndSkill() {
    HeroAttack::EndSkill();
    hero->Frozen = hero->IsImmotal = false;
    hero->isHide = hero->curHideTurn > 0;    // a cloud may hide him still
    hero->FrozenRenderer->ThisObject().SetActive(false);
}

}  // namespace
