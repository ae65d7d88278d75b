#pragma once

#include "engine/Component.h"

// Beside the projectile of a fireball.
class FireballBehaviour : public Component {
public:
    void ResetForPoolRental() { isHit = isSkillLv5 = false; }

    bool isHit = false;       // half of one that has hit: it splits no more
    bool isSkillLv5 = false;  // sets on fire whom it meets
};
