#pragma once

#include "characters/Player.h"

// Gets up again by himself.
// STAND-IN: has his revivals only; his blows, and what his levels add, are missing.
class Player_Ghoul : public Player {
public:
    int RevivesLeft() const override { return reviveCount; }
    void GetUp() override;

    int reviveCount = 1, checkPointReviveCount = 1;
    float ultimateAttackDamageRate = 1;
};
