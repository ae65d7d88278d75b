#pragma once

#include "composition/Managers.h"

// Somebody who stands in a room and talks when the hero walks into him.
// STAND-IN: has no more than others call so far.
class NPC : public Component {
public:
    void SelectNPC() {}                        // the talk begins
    void Connect() {}                          // the hero stands beside him: his name rises
    void DisConnect() {}
};
