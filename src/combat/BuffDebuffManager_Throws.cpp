#include "combat/BuffDebuffManager.h"

// What flies, and what sticks.
// STAND-IN: they do nothing yet.

void BuffDebuffManager::BeeAttack(Character&) {}
void BuffDebuffManager::SoulCageActive(Vec2) {}
void BuffDebuffManager::PoisonBead(Vec2) {}
