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
    void OnInit() override { Barrior->SetActive(true); }
    bool SpendBarrior(int damage) override {
        if (!Barrior->ActiveSelf()) return Player::SpendBarrior(damage);
        Barrior->SetActive(false);
        return true;
    }

    FIELD(Ref<Object>, Barrior, nullptr);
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
