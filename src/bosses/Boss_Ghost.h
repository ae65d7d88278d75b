#pragma once

#include "enemies/Enemy.h"

class Boss_Ghost_Core;

// The ghost king. He himself can't be struck: his core can.
// STAND-IN: has no more than others call so far.
class Boss_Ghost : public Enemy {
public:
    void SetRedEye(bool on) override;           // his core shows it
    FIELD(Ref<Boss_Ghost_Core>, core, nullptr);
};

// Stands on a cell of its own, as an obstacle.
// STAND-IN: has no more than others call so far.
class Boss_Ghost_Core : public Component {
public:
    Ref<Boss_Ghost> Ghost;
    NodeRef ThisNode;
};
inline void Boss_Ghost::SetRedEye(bool on) { isRedEye = on && core; }
