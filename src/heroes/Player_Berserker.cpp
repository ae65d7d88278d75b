#include "characters/HeroAttack.h"
#include "characters/Hits.h"
#include "combat/Effects.h"
#include "dungeon/GridManager.h"
#include "enemies/Enemy.h"
#include "flow/ArcadeManager.h"
#include "meta/Infomation.h"
#include "world/SoundManager.h"

namespace {

// Has no shield. The less HP, the harder he hits, and he pays for his skill with them.
class Player_Berserker : public Player {
public:
    void OnInit() override { activeKillCount = 0; }
    void OnDisabled() override {
        BleedingEffect->SetActive(false);
        Player::OnDisabled();
    }
    DamageTerms Damage() const override { return {.bonus = ExistHP() ? Wounds() : 0}; }
    bool CarriesShield() const override { return false; }
    float PlusShieldRate() override { return isLv3Passive ? Wounds() * 100 / 5 : 0; }
    void AfterLoss(int before) override;

    FIELD(std::vector<Particles>, SkillSkinType, {Particles::BerserkerBloodCross});  // by skin
    FIELD(Ref<Object>, BleedingEffect, nullptr);  // seen until he can survive another fatal hit
    FIELD(bool, isLv3Passive, false);          // wounds help him block, too
    FIELD(bool, isLv5Passive, false);          // a fatal hit leaves him a point
    int activeKillCount = 0;                   // by his skill, since the last one that healed him

private:
    float Wounds() const { return 1 - static_cast<float>(hp) / static_cast<float>(GetMaxHP()); }
    Routine Bleed();
};

void Player_Berserker::AfterLoss(int before) {
    const bool isRage = services.Arcade->PlaysRage();
    const bool isSaved = isLv5Passive && !BleedingEffect->ActiveSelf() && before >= 2 && !ExistHP() && !isRage && !services.Progression->GaveUp();
    if (isSaved) {
        hp = 1;
        Start(Bleed());
    }
    if (hp == 1 && HasUltimateA()) WearGlass(10);
}

Routine Player_Berserker::Bleed() {
    BleedingEffect->SetActive(true);
    co_await Seconds(30);
    BleedingEffect->SetActive(false);
}

class Player_Berserker_Attack : public AttackOf<Player_Berserker> {
public:
    void SkillAttack(Character&) override;

protected:
    bool PaySkill() override { return hero->CanAct(); }
    void BeginSkill() override {
        HeroAttack::BeginSkill();
        hero->skillOn = true;
    }
    void CastSkill() override { Target = hero; }  // it strikes also when nobody stands ahead
    bool EndsWithAnimation() const override { return true; }
    void EndSkill() override {
        HeroAttack::EndSkill();
        hero->skillOn = false;
    }
    void OnKill(Character&, const Blow& blow) override { if (blow.isSkill) ++hero->activeKillCount; }

private:
    void Pay();
};

void Player_Berserker_Attack::Pay() {
    if (hero->HasUltimateB() || services.Grid->IsAtHome() || services.Grid->curMap->mapIndex == NeutralMap::LobbyStart) return;
    if (services.Arcade->PlaysRage()) SpendBlood(ArcadeManager::rageDamage, "BloodExplosion");
    else if (hero->HP() >= 2) SpendBlood(1, "BloodExplosion");
}

// Blood bursts in a cross around the cell ahead.
void Player_Berserker_Attack::SkillAttack(Character&) {
    const NodeRef centre = hero->ThisNode->GetNode(hero->Direction());
    if (!centre) return EndBlow();
    Show(hero->OfSkin(hero->SkillSkinType), centre, services.Sound->novaSFX);
    Pay();
    const Area cross = RowAndColumn(centre, 2);
    ForEachFoe(cross, [&](Enemy& foe, const NodeRef&) {
        foe.BlinkTrap(0);
        Blow blow = Blow::OfArea(3 * hero->GetDamage());
        blow.icicle = blow.book = false;
        Strike(foe, blow);
    }, Monsters | Ghosts | AskGhosts);
    ForEachFoe(cross, [&](Enemy& king, const NodeRef& core) {
        if (king.IsSafeFromEffects()) Show(Particles::PerfectShield, core);
        else HurtByEffect(king, 3 * hero->GetDamage());
    }, GhostKing | Flashing | Immortal);
    if (hero->activeKillCount >= 5 && !hero->HasUltimateB()) {
        hero->activeKillCount = 0;
        Give(*hero, {.heal = 1});
    }
    EndBlow();
}

COMPONENT(Player_Berserker);
COMPONENT(Player_Berserker_Attack);

}  // namespace
