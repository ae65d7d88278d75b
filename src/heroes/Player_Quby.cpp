#include "heroes/Player_Quby.h"

COMPONENT(Player_Quby);

// He strikes three in a row.
void Player_Quby::AimAround(const NodeRef& struck, const Lands& lands) {
    const bool isUpright = Direction() == ::Direction::Up || Direction() == ::Direction::Down;
    const NodeRef beside[] = {isUpright ? struck->GetRightNode() : struck->GetUpperNode(), isUpright ? struck->GetLeftNode() : struck->GetUnderNode()};
    for (const NodeRef& node : beside)
        if (lands(node)) subAttackNodeList.push_back(node);
}
