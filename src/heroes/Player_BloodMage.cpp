#include "characters/HeroAttack.h"
#include "characters/Hits.h"
#include "combat/Effects.h"
#include "dungeon/GridManager.h"
#include "enemies/Enemy.h"
#include "flow/ArcadeManager.h"
#include "meta/Infomation.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

namespace {

// For a point of her own blood she strikes everybody in the room. It flows easily: a hit costs her half again.
class Player_BloodMage : public Player {
public:
    void StepStarts() override;

    FIELD(int, skillDamgeRate, 2);
    FIELD(int, ultimateSkillA, 5);             // the same, when she strikes but one
    FIELD(float, ultimateSkillBRate, 10);      // percent, to drink from whom her skill kills
    FIELD(std::vector<Ref<Animator>>, skillAnimator, {});  // by skin
    FIELD(std::vector<Ref<SpriteRenderer>>, skin0SpriteLayerSorts, {});  // behind her, unless she looks up
};

void Player_BloodMage::StepStarts() {
    if (skinIndex != 1) return;
    const int offset = Direction() == ::Direction::Up ? 2 : 0;
    for (auto& sprite : skin0SpriteLayerSorts) sprite->sortingOrder = DepthAt(static_cast<float>(ThisNode->y)) + offset;
}

class Player_BloodMage_Attack : public AttackOf<Player_BloodMage> {
public:
    void SkillAttack(Character&) override;
    const char* Lacks() const override { return hero->HP() >= 2 || services.Arcade->PlaysRage() ? nullptr : "LacksBlood"; }

protected:
    void BeginSkill() override {
        HeroAttack::BeginSkill();
        if (!hero->skillAnimator.empty()) hero->OfSkin(hero->skillAnimator)->SetBool("Skill", true);
    }
    void CastSkill() override { Target = hero; }
    void OnKill(Character&, const Blow& blow) override {
        if (blow.isSkill && hero->HasUltimateB() && Chance(hero->ultimateSkillBRate)) Give(*hero, {.heal = 1});
    }

private:
    Ref<Enemy> Strongest() const;
};

void Player_BloodMage_Attack::SkillAttack(Character&) {
    const bool isRage = services.Arcade->PlaysRage();
    if (isRage) {
        hero->SetShield(0);
        SpendBlood(ArcadeManager::rageDamage, "BloodExplosion");
    }
    if (isRage || hero->HP() >= 2) services.Sound->PlayOneShotSFX(services.Sound->playerHit, hero->playerType);
    if (hero->HP() < 2) return EndBlow();

    if (!services.Grid->IsAtHome()) SpendBlood(1, "BloodExplosion");
    if (!hero->HasUltimateA()) {
        StrikeRoom(Particles::Slash_04, [&](Enemy& foe, const NodeRef&) { Strike(foe, Blow::OfArea(hero->GetDamage() * hero->skillDamgeRate)); });
    } else if (const Ref<Enemy> foe = Strongest()) {
        services.ObjectPools->PopFromPool(Particles::Slash_04, foe->ThisObject().Position());
        Strike(*foe, Blow::OfArea(hero->GetDamage() * hero->ultimateSkillA));
    }
    EndBlow();
}

Ref<Enemy> Player_BloodMage_Attack::Strongest() const {
    Ref<Enemy> strongest;
    int most = 0;
    ForEachFoe(Around(hero->ThisNode, wholeRoom), [&](Enemy& foe, const NodeRef&) {
        if (const int life = foe.HP() + foe.Shield(); life > most) most = life, strongest = &foe;
    }, AllFoes | AskGhosts | Flashing);
    return strongest;
}

COMPONENT(Player_BloodMage);
COMPONENT(Player_BloodMage_Attack);

}  // namespace
