#include "characters/HeroAttack.h"
#include "characters/Hits.h"
#include "meta/AchieveManager.h"
#include "platform/GameplayAnalytics.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

namespace {

// Gets up again by himself, and feeds on what his skill kills.
class Player_Ghoul : public Player {
public:
    void OnInit() override {
        revivesLeft = reviveCount;
        skillAttackPlusDamageRate = 100;
    }
    DamageTerms Damage() const override { return {.bonus = static_cast<float>(skillAttackPlusDamageRate) / 100 - 1 + ByRising()}; }
    std::vector<int*> Deeds() override { return {&skillAttackPlusDamageRate}; }
    float ByRising() const { return HasUltimateB() ? 0.2f * static_cast<float>(reviveCount - revivesLeft) : 0; }
    void GetUp() override;

    FIELD(int, reviveCount, 1);                // in a run
    int skillAttackPlusDamageRate = 100;       // percent, by kills
};

void Player_Ghoul::GetUp() {
    const Vec2 place = ThisObject().Position();
    services.Achievements->AchieveCountAdd(Achieve::UseSkillCount, 1);
    services.Sound->PlayOneShotSFX(services.Sound->playerSkill, playerType);
    services.Sound->PlayOneShotSFX(services.Sound->reviveSFX);
    --revivesLeft;
    SetHP(HasUltimateA() ? GetMaxHP() : 2);
    if (HasUltimateB()) services.ObjectPools->PopFromPool(Particles::AttackUp, place);
    BlinkAll(1);
    GameplayAnalytics::TrackPlayerRevive("GhoulSkill");
    ResetAnimatorBools();  // of a skill that he cast as he lay there
    thisAnimator->Play("Idle");
    services.ObjectPools->PopFromPool(Particles::Smoke, place);
    ThrowSpear();
}

class Player_Ghoul_Attack : public AttackOf<Player_Ghoul> {
public:
    void SkillAttack(Character& target) override {
        Blow blow = Blow::OfSkill(hero->GetDamage(), hero->skillDamageRate);
        blow.echoes = true;
        Strike(target, blow);
    }

protected:
    Spear ThrowsSpear() const override { return Spear::Last; }
    void OnKill(Character& target, const Blow& blow) override {
        if (!blow.isSkill) return;
        if (hero->Level() == 5) ++hero->skillAttackPlusDamageRate;
        if (Chance(10)) DrinkLife(*hero, target.ThisObject().Position());
    }
};

COMPONENT(Player_Ghoul);
COMPONENT(Player_Ghoul_Attack);

}  // namespace
