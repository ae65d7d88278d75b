#pragma once

#include "characters/Player.h"

// STAND-IN: has only what a bump asks of him.
class Player_Quby : public Player {
public:
    void AimAround(const NodeRef& struck, const Lands& lands) override;
    std::vector<NodeRef> subAttackNodeList;  // his next blow strikes there, too
};
