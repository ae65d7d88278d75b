#pragma once

#include "enemies/Enemy.h"

// Plays red light, green light with the hero.
// STAND-IN: has no more than others call so far.
class Boss_Arc : public Enemy {
public:
    void StrikeHero() {}
    bool IsRedLight = false;                   // whoever steps now is struck
};
