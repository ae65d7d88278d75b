#pragma once

#include "characters/HeroAttack.h"

class Player_Quby : public Player {};

// STAND-IN: has only what a bump asks of him.
class Player_Quby_Attack : public HeroAttack {
public:
    void AimAround(const NodeRef& struck) override;
    std::vector<NodeRef> subAttackNodeList;  // his next blow strikes there, too
};
