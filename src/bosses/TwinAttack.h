#pragma once

#include "engine/Component.h"

// The twin of a fallen hand. Struck from the side, it dashes through the row.
// STAND-IN: has no more than others call so far.
class TwinAttack : public Component {
public:
    void Attack() {}
};
