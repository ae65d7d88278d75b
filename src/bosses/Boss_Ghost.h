#pragma once

#include "enemies/Enemy.h"

class Boss_Ghost_Core;

// The ghost king. He himself can't be struck: his core can.
// STAND-IN: has no more than others call so far.
class Boss_Ghost : public Enemy {
public:
    FIELD(Ref<Boss_Ghost_Core>, core, nullptr);
};

// Stands on a cell of its own, as an obstacle.
// STAND-IN: has no more than others call so far.
class Boss_Ghost_Core : public Component {
public:
    void SetRedEye(bool isOn) { isRedEye = isOn; }

    Ref<Boss_Ghost> Ghost;
    NodeRef ThisNode;
    bool isRedEye = false;
};
