#include "characters/HeroAttack.h"
#include "characters/HeroTokens.h"
#include "characters/Hits.h"
#include "combat/Effects.h"
#include "enemies/Enemy.h"
#include "engine/Random.h"

namespace {

// Gathers the spirits of those whom he kills, and spends them all at once on the whole room.
class Player_Reaper : public Player {
public:
    void OnInit() override { tokens->fadeTime = HasUltimateB() ? 10 : 0; }
    DamageTerms Damage() const override { return {.bonus = HasUltimateB() ? 0.05f * static_cast<float>(Tokens()) : 0}; }
    void HPDecrease() override {
        Player::HPDecrease();
        if (!ExistHP()) tokens->Count(0);
    }
    void AddSprit(int count) { tokens->Count(Tokens() + count); }

    FIELD(std::vector<Particles>, SkillSkinType, {Particles::ReaperSkillNova});     // by skin
    FIELD(std::vector<Particles>, SkillEffectType, {Particles::ReaperSpritSlash});
    FIELD(int, spritDropRate, 44);             // percent, for each kill
    FIELD(int, spritLevel5DropRate, 44);       // and that two come at once,
    FIELD(bool, IsSpritLevel5, false);         // when he can do that
};

class Player_Reaper_Attack : public AttackOf<Player_Reaper> {
public:
    void FoeExecuted() override { if (Rolls(hero->spritDropRate)) hero->AddSprit(1); }
    void SkillAttack(Character&) override;

protected:
    void CastSkill() override { if (hero->Tokens() > 0) Target = hero; }
    void OnKill(Character&, const Blow& blow) override {
        if (!blow.isSkill && Rolls(hero->spritDropRate)) hero->AddSprit(hero->IsSpritLevel5 && Rolls(hero->spritLevel5DropRate) ? 2 : 1);
    }

private:
    static bool Rolls(int percent) { return Random::Range(0, 100) < percent; }
};

void Player_Reaper_Attack::SkillAttack(Character&) {
    const int spirits = hero->Tokens();
    Show(hero->OfSkin(hero->SkillSkinType), hero->ThisNode);
    StrikeRoom(hero->OfSkin(hero->SkillEffectType), [&](Enemy& foe, const NodeRef&) {
        Blow blow = Blow::OfArea(hero->GetDamage(), 0.5f * static_cast<float>(spirits));
        if (foe.isBoss) blow.times = 2;
        Strike(foe, blow);
    });
    hero->tokens->Count(hero->HasUltimateA() ? spirits / 2 : 0);
    EndBlow();
}

COMPONENT(Player_Reaper);
COMPONENT(Player_Reaper_Attack);

}  // namespace
