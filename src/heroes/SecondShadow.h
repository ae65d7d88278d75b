#pragma once

#include "characters/PlayerAttack.h"
#include "dungeon/Node.h"

// A shadow of the hero that strikes along.
// STAND-IN: has no more than others call so far.
class SecondShadow : public PlayerCombatRuntimeBehaviour {
public:
    void SetDirection(Direction) {}
    void ShadowAttack(const NodeRef&) {}       // there, or at any foe beside it
};
