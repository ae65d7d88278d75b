#pragma once

#include "characters/Player.h"

// STAND-IN: has only what a room change asks of him.
class Player_Theif : public Player {
public:
    void EnterRoom() override;
    void RestartShurikenLoop() {}            // he looks for a target again
};
