#include "heroes/Player_Quby.h"

COMPONENT(Player_Quby);
COMPONENT(Player_Quby_Attack);

// He strikes three in a row.
void Player_Quby_Attack::AimAround(const NodeRef& struck) {
    const bool isUpright = hero->Direction() == Direction::Up || hero->Direction() == Direction::Down;
    const NodeRef beside[] = {isUpright ? struck->GetRightNode() : struck->GetUpperNode(), isUpright ? struck->GetLeftNode() : struck->GetUnderNode()};
    for (const NodeRef& node : beside)
        if (const Foe foe = FoeAt(node); !foe.isCore && Lands(foe)) subAttackNodeList.push_back(node);
}
