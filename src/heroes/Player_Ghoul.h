#pragma once

#include "characters/Player.h"

// Gets up again by himself.
// STAND-IN: has his revivals only; his blows, and what his levels add, are missing.
class Player_Ghoul : public Player {
public:
    Player_Ghoul() { revivesLeft = 1; }
    void GetUp() override;

    float ultimateAttackDamageRate = 1;
};
