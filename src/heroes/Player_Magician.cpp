#include "heroes/Player_Magician.h"

#include "characters/SkillCharge.h"

COMPONENT(Player_Magician);

// His blow reaches all who stand beside him.
void Player_Magician::AimAround(const NodeRef& struck, const Lands& lands) {
    for (const NodeRef& node : {ThisNode->GetRightNode(), ThisNode->GetLeftNode(), ThisNode->GetUnderNode(), ThisNode->GetUpperNode()})
        if (node != struck && lands(node)) subAttackNodeList.push_back(node);
}

// Up to three charges, one after another. The gauge fills for each of them.
ChargeSign Player_Magician::ChargeGrows(float pressed, int& step, float& fill) {
    const float first = GetSkill1Time(), second = GetSkill2Time();
    const float reached[] = {first, first + second, GetSkillTime()};
    ChargeSign sign = ChargeSign::None;
    if (step < skillMaxLevel && pressed >= reached[step]) {
        SkillChargeEffect(step);
        chargeLevel = ++step;
        sign = chargeLevel == 3 ? ChargeSign::Full : ChargeSign::Level;
    }
    if (step < skillMaxLevel) {
        const float begin[] = {0, first, first + second}, length[] = {first, second, GetSkill3Time()};
        fill = ChargeFill(pressed - begin[step], length[step]);
    }
    return sign;
}
