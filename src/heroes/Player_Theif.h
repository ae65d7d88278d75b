#pragma once

#include "characters/HeroAttack.h"

// STAND-IN: has only what a room change asks of him.
class Player_Theif : public Player {
public:
    void EnterRoom() override;
    void RestartShurikenLoop() {}            // he looks for a target again
};

class Player_Theif_Attack : public AttackOf<Player_Theif> {};
