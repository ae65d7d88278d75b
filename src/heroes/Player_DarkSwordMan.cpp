#include "characters/HeroAttack.h"
#include "characters/Hits.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/SynergyTypes.h"
#include "world/ObjectPoolManager.h"

namespace {

// Has no HP: he lives on his shield, and no blow brings him life. The first hit of a run costs him nothing.
class Player_DarkSwordMan : public Player {
public:
    bool FightsOnShield() const override { return true; }
    void OnInit() override { barriors = 1; }
    std::vector<int*> Deeds() override { return {&barriors}; }
    void FrameTick(float deltaTime) override {
        Player::FrameTick(deltaTime);
        Barrior->SetActive(barriors > 0);
    }
    bool SpendBarrior(int damage) override { return std::exchange(barriors, 0) > 0 || Player::SpendBarrior(damage); }

    FIELD(Ref<Object>, Barrior, nullptr);

private:
    int barriors = 0;  // 1 until that hit
};

class Player_DarkSwordMan_Attack : public HeroAttack {
public:
    void Attack(Character& target, int damage) override { Strike(target, {.damage = damage, .lifeSteal = false}); }

    void SkillAttack(Character& target) override {
        if (hero->Level() == 5) SkillNova(target, hero->skillDamageRate);
        Blow blow = Blow::OfSkill(hero->GetDamage(), hero->skillDamageRate);
        blow.lifeSteal = false;
        Strike(target, blow);
    }

protected:
    // What his skill kills may leave a soul, or a point of shield.
    void OnKill(Character& target, const Blow& blow) override {
        if (!blow.isSkill) return;
        BuffDebuffManager& buffs = *services.Buffs;
        const bool hasCage = buffs.Has(AlterType::SoulCage) || buffs.Has(SynergyType::SoulExplosion);  // then there is one already
        if (hero->HasUltimateA() && !hasCage) buffs.SoulCageActive(target.ThisObject().Position());
        if (!hero->HasUltimateB() || !Chance(10)) return;
        hero->Shield(hero->Shield() + 1);
        services.ObjectPools->PopFromPool(Particles::Heal, hero->ThisObject().Position());
    }
};

COMPONENT(Player_DarkSwordMan);
COMPONENT(Player_DarkSwordMan_Attack);

}  // namespace
