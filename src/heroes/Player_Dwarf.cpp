#include "characters/HeroAttack.h"
#include "characters/Hits.h"
#include "combat/Effects.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"

namespace {

// Smashes what stands in his way, and lightning leaps from there. Later no guard stops him.
class Player_Dwarf : public Player {
public:
    bool BreaksGuards() const override { return Level() >= 3; }
    float StoneBonus() const override { return dwarfStoneBonus; }

    FIELD(float, dwarfStoneBonus, 1);
};

class Player_Dwarf_Attack : public HeroAttack {
public:
    void SkillAttack(Character& target) override {
        Blow blow = Blow::OfSkill(hero->GetDamage(), hero->skillDamageRate);
        blow.echoes = true;
        Strike(target, blow);
    }

protected:
    void CastSkill() override {
        const NodeRef ahead = hero->ThisNode->GetNode(hero->Direction());
        const Ref<Object> thing = ahead ? ahead->tile->triggerObj : nullptr;
        if (thing && BreakObstacle(*thing, ahead, Breaks::Stones)) Discharge(ahead);
        else if (hero->Level() >= 3) HeroAttack::CastSkill();
    }
    void OnSurvivor(Character& target, const Blow& blow) override {
        if (blow.isSkill && hero->HasUltimateA() && target.thisEnemy) Unleash(*target.thisEnemy, {});
    }
    void OnKill(Character& target, const Blow& blow) override {
        if (blow.isSkill && hero->Level() == 5 && target.thisEnemy) Unleash(*target.thisEnemy, {});
    }

private:
    static void Discharge(const NodeRef& cell) {
        const Ref<Enemy> nearest = NearestFoe(cell->position, [&](const Enemy& foe) { return foe.ThisNode != cell; });
        if (!nearest) return;
        ShowSpark(cell->position, nearest->ThisObject().Position());
        Unleash(*nearest, {});
    }
};

COMPONENT(Player_Dwarf);
COMPONENT(Player_Dwarf_Attack);

}  // namespace
