#pragma once

#include "characters/HeroAttack.h"

class Soul;

// Weak himself. Foes that die marked leave souls, which fight for him while he feeds them.
class Player_SoulHunter : public Player {
public:
    void OnDisabled() override;
    void FrameTick(float deltaTime) override;
    DamageTerms Damage() const override { return {.bonus = -0.5f}; }
    int Tokens() const override { return static_cast<int>(souls.size()); }
    void EnterRoom() override;
    void SpawnSoul(Vec2 place);              // a marked foe has died there
    void SpawnSoulPassive(Vec2 place);
    float SoulDamageRate() const;            // of his damage, for each blow of a soul
    Ref<Soul> Weakest() const;

    FIELD(int, soulRemainLifePlus, 5);       // by which he feeds them
    FIELD(float, soulAttackTimeRate, 1.5f);  // so much faster they strike for a while
    FIELD(float, hunterMarkTime, 2);         // s
    FIELD(std::vector<Ref<Object>>, soulRemainTimeSlider, {});  // a bar for the life of each, the strongest first
    std::vector<Ref<Soul>> souls;            // the oldest first; the dying are gone from it
};

class Player_SoulHunter_Attack : public AttackOf<Player_SoulHunter> {
public:
    void SkillAttack(Character&) override {}
    const char* Lacks() const override;
    void HuntedFoeDied(Vec2 place) override { hero->SpawnSoul(place); }

private:
    void BeforeBlow(Character& target, Blow& blow) override;
    void AfterSteal(Character& target, const Blow& blow) override;
    bool FeedsThem() const { return hero->Direction() == Direction::Up || hero->Direction() == Direction::Down; }
    void BeginSkill() override;
    void CastSkill() override;
    void Sacrifice();
};
