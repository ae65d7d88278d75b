#include "combat/BuffDebuffManager.h"

// What falls to the floor or into the bag.
// STAND-IN: they do nothing yet.

void BuffDebuffManager::MatDrop(Enemy&) {}
void BuffDebuffManager::ItemDrop(const NodeRef&) {}
void BuffDebuffManager::GoldDrop(const NodeRef&, AlterType) {}
void BuffDebuffManager::PocketOn() {}
void BuffDebuffManager::DeliveryServices() {}
