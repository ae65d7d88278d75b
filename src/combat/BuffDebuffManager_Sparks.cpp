#include "combat/BuffDebuffManager.h"

// Lightning from foe to foe.
// STAND-IN: they do nothing yet.

void BuffDebuffManager::EnergyCell(Character&) {}
Routine BuffDebuffManager::Static(Ref<Enemy>) { co_return; }
