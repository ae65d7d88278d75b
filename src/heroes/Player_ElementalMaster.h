#pragma once

#include "characters/HeroAttack.h"
#include "data/PlayerTypes.h"
#include "heroes/OrbitSwords.h"

// While he fights, elements appear on the floor. The last one that he took shapes his next blow; all four pay for his
// skill.
class Player_ElementalMaster : public Player {
public:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnInit() override { ultimateAttackDamageRate = 1; }
    DamageTerms Damage() const override { return {.bonus = ultimateAttackDamageRate - 1}; }
    int Tokens() const override { return static_cast<int>(std::ranges::count(elementalOn, true)); }
    void StartAfresh(Afresh why) override { if (why == Afresh::NewChosen || why == Afresh::SetOut) SpendAll(); }
    bool SpendBarrior(int damage) override;
    void GetElemental(ElementalType element);
    ElementalType Spend();                   // the last one; Total: none
    void SpendAll();
    Routine EarthBarrior();

    FIELD(std::vector<Particles>, ElementalFireSkinType, {Particles::FireBomb});
    FIELD(std::vector<Particles>, ElementalWindSkinType, {Particles::WindBreak});
    FIELD(std::vector<Particles>, SkillSkinType, {Particles::ElementalBreak});
    FIELD(Ref<OrbitSwords>, iceSword, nullptr);
    FIELD(Ref<Object>, StoneBarrior, nullptr);
    FIELD(Ref<SpriteRenderer>, elementalCircle, nullptr);                 // under his feet, in the colour of the last one
    FIELD(std::vector<Ref<SpriteRenderer>>, elementalSocketImages, {});   // around it, one for each
    FIELD(float, elementalRespawnTime, 5);   // s

private:
    void ElementalInit();
    Routine DropElements();
    Routine UltimateAttackDamage();
    std::array<bool, 4> elementalOn{};
    ElementalType myElemental = ElementalType::Total;
    float ultimateAttackDamageRate = 1;
};

class Player_ElementalMaster_Attack : public AttackOf<Player_ElementalMaster> {
public:
    void OnHit(Ref<Character> target) override;
    const char* Lacks() const override { return hero->Tokens() < 4 ? "ElementalMaster_Lacks" : nullptr; }

private:
    bool PaySkill() override { return hero->SpendAll(), true; }
    void CastSkill() override;
    void BurnAround();
    int Share(float rate) const;             // of his damage
};
