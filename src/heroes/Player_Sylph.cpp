#include "characters/FollowCamera.h"
#include "characters/HeroAttack.h"
#include "characters/HeroTokens.h"
#include "characters/Hits.h"
#include "combat/Effects.h"
#include "framework/MyMath.h"
#include "world/ObjectPoolManager.h"
#include "world/SoundManager.h"

namespace {

// Her blows win her breaths of wind, and one of them sends gusts along her row and column.
class Player_Sylph : public Player {
public:
    void OnInit() override { tokens->fadeTime = HasUltimateB() ? 5 : 0; }
    DamageTerms Damage() const override { return {.bonus = HasUltimateB() ? windTokenAttackDamageRate * static_cast<float>(Tokens()) : 0}; }
    void StartAfresh(Afresh why) override {
        if (why != Afresh::OldChosen) return;
        tokens->Count(0);
        windAttackCount = 0;
    }

    FIELD(std::vector<Particles>, SkillSkinType, {Particles::WindBreak});  // by skin
    FIELD(int, maxWindCount, 3);
    FIELD(int, windGetCount, 5);               // blows for a breath
    FIELD(float, windTokenAttackDamageRate, 0.1f);
    int windAttackCount = 0;                   // blows for the next one
};

class Player_Sylph_Attack : public AttackOf<Player_Sylph> {
public:
    const char* Lacks() const override { return hero->Tokens() > 0 ? nullptr : "Sylph_Lacks"; }
    void SkillAttack(Character& target) override {
        Strike(target, Blow::OfSkill(MyMath::CeilToInt(hero->skillDamageRate * static_cast<float>(hero->GetDamage()))));
    }

protected:
    bool PaySkill() override {
        hero->tokens->Count(hero->Tokens() - 1);
        return true;
    }
    void CastSkill() override { SendGusts(); }
    void AfterReport(Character&, const Blow& blow) override { if (!blow.isSkill) CountBlow(); }

private:
    void SendGusts() {
        Show(Particles::Blink, hero->ThisNode);
        services.FollowCamera->Shake(Int(ShakeType::Attack));
        for (Direction way : {Direction::Up, Direction::Down, Direction::Left, Direction::Right})
            Gust(way, hero->OfSkin(hero->SkillSkinType), [this](Character& foe) { SkillAttack(foe); });
    }
    void CountBlow();
};

void Player_Sylph_Attack::CountBlow() {
    if (hero->Tokens() >= hero->maxWindCount || ++hero->windAttackCount < hero->windGetCount) return;
    hero->windAttackCount = 0;
    hero->tokens->Count(hero->Tokens() + 1);
    if (hero->HasUltimateA()) {  // some of it escapes
        services.Sound->PlayOneShotSFX(services.Sound->playerSkill, hero->playerType);
        SendGusts();
        ThrowSpear();
    } else if (hero->HasUltimateB()) {
        services.ObjectPools->PopFromPool(Particles::AttackUp, hero->ThisObject().Position());
    }
}

COMPONENT(Player_Sylph);
COMPONENT(Player_Sylph_Attack);

}  // namespace
