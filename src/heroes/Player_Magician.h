#pragma once

#include "characters/HeroAttack.h"

// STAND-IN: has only what a bump and a charge ask of him.
class Player_Magician : public Player {
public:
    float GetSkillTime() override { return CalculateSkillTime(chargeTime); }
    float GetSkill1Time() { return CalculateSkillTime(chargeTimeFireBall); }
    float GetSkill2Time() { return CalculateSkillTime(chargeTimeFlameWall); }
    float GetSkill3Time() { return CalculateSkillTime(chargeTimeMeteor); }
    void SkillChargeEffect(int) {}           // the spell circle of this level appears

    // s, for each level of his charge, and in all
    FIELD(float, chargeTimeFireBall, 0.3f);
    FIELD(float, chargeTimeFlameWall, 0.5f);
    FIELD(float, chargeTimeMeteor, 0.7f);
    FIELD(float, chargeTime, 0.3f);
    FIELD(int, skillMaxLevel, 1);
};

class Player_Magician_Attack : public AttackOf<Player_Magician> {
public:
    void AimAround(const NodeRef& struck) override;
    ChargeSign ChargeGrows(float pressed, int& step, float& fill) override;
    bool CastsEarly() const override { return chargeLevel >= 1; }

    int chargeLevel = 0;                     // reached by the last charge
    std::vector<NodeRef> subAttackNodeList;  // his next blow strikes there, too
};
