#include "combat/BuffDebuffManager.h"

// Small rules that others ask for.
// STAND-IN: they do nothing yet.

void BuffDebuffManager::Propolis() {}
void BuffDebuffManager::CheckAthenaShieldEffect() {}
void BuffDebuffManager::ValhallaFlag(Character&) {}
void BuffDebuffManager::Reflux(Character&) {}
void BuffDebuffManager::BindingHeart() {}
void BuffDebuffManager::SisyphusStone(Character&) {}
void BuffDebuffManager::RegeneratorActive() {}
