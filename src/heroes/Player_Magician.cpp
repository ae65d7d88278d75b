#include "heroes/Player_Magician.h"

#include "characters/SkillCharge.h"

COMPONENT(Player_Magician);
COMPONENT(Player_Magician_Attack);

// His blow reaches all who stand beside him.
void Player_Magician_Attack::AimAround(const NodeRef& struck) {
    const Node& at = *hero->ThisNode;
    for (const NodeRef& node : {at.GetRightNode(), at.GetLeftNode(), at.GetUnderNode(), at.GetUpperNode()})
        if (const Foe foe = FoeAt(node); node != struck && !foe.isCore && Lands(foe)) subAttackNodeList.push_back(node);
}

// Up to three charges, one after another. The gauge fills for each of them.
ChargeSign Player_Magician_Attack::ChargeGrows(float pressed, int& step, float& fill) {
    const float first = hero->GetSkill1Time(), second = hero->GetSkill2Time();
    const float reached[] = {first, first + second, hero->GetSkillTime()};
    ChargeSign sign = ChargeSign::None;
    if (step < hero->skillMaxLevel && pressed >= reached[step]) {
        hero->SkillChargeEffect(step);
        chargeLevel = ++step;
        sign = chargeLevel == 3 ? ChargeSign::Full : ChargeSign::Level;
    }
    if (step < hero->skillMaxLevel) {
        const float begin[] = {0, first, first + second}, length[] = {first, second, hero->GetSkill3Time()};
        fill = ChargeFill(pressed - begin[step], length[step]);
    }
    return sign;
}
