#include "characters/HeroAttack.h"
#include "characters/Hits.h"
#include "combat/Shots.h"
#include "dungeon/GridManager.h"
#include "enemies/Enemy.h"
#include "meta/AchieveManager.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

namespace {

class Player_Theif : public Player {
public:
    void OnEnabled() override;
    DamageTerms Damage() const override { return {.factor = blowRate}; }

    FIELD(float, backAttack, 2);                     // times his damage, from behind
    FIELD(float, frontAttack, 1);
    FIELD(int, HideTurn, 5);                         // steps that his skill hides him
    FIELD(bool, marksFromHiding, false);             // whom he strikes unseen
    FIELD(float, ShurikenDamageRate, 0);             // of the stars that he throws while somebody bears that mark
    float blowRate = 1;                              // of the blow that lands now

private:
    Routine ThrowStars();
};

class Player_Theif_Attack : public AttackOf<Player_Theif> {
public:
    void OnHit(Ref<Character> target) override;
    void ShapeDamage(int&, DamageTarget& number) override { if (isBehind) number = DamageTarget::playerBackHit; }
    void BlowCounts() override { isBehind = false, hero->blowRate = 1; }
    bool MayCharge() const override { return !hero->isHide; }
    void SkillAcitve() override;

protected:
    void AfterReport(Character& target, const Blow&) override;

private:
    bool isBehind = false;                           // he strikes just now
};

COMPONENT(Player_Theif);
COMPONENT(Player_Theif_Attack);

}  // namespace

// ---- From behind ----

void Player_Theif_Attack::OnHit(Ref<Character> target) {
    isBehind = target->Direction() == hero->Direction();
    hero->blowRate = isBehind ? hero->backAttack : hero->frontAttack;
    HeroAttack::OnHit(target);
}

void Player_Theif_Attack::AfterReport(Character& target, const Blow&) {
    BlowCounts();
    if (hero->isHide && hero->marksFromHiding && target.thisEnemy) target.thisEnemy->BackAttacked();
}

// ---- Unseen, until he strikes ----

void Player_Theif_Attack::SkillAcitve() {
    services.Achievements->AchieveCountAdd(Achieve::UseSkillCount, 1);
    services.Sound->PlayOneShotSFX(services.Sound->playerSkill, hero->playerType);
    hero->thisAnimator->SetBool("Skill", true);
    hero->Hide(hero->HideTurn);
    services.ObjectPools->PopFromPool(Particles::Smoke, hero->ThisObject().Position());
    ThrowSpear();
}

// ---- Stars ----

void Player_Theif::OnEnabled() {
    Player::OnEnabled();
    Start(ThrowStars());
}

Routine Player_Theif::ThrowStars() {
    const WaitFor somebodyIsMarked = Until([this] {
        return ShurikenDamageRate > 0 && IsInFight() &&
               std::ranges::any_of(services.Grid->curMap->enemyList, [](auto& foe) { return foe && foe->IsBackAttacked; });
    });
    for (;;) {
        co_await somebodyIsMarked;
        co_await Seconds(0.1);
        ThrowShuriken(ShurikenDamageRate);
        co_await Seconds(1);
    }
}
