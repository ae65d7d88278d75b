#include "combat/BuffDebuffManager.h"

// Blasts around a cell, and what a death sets off.
// STAND-IN: they do nothing yet.

void BuffDebuffManager::Nova(const NodeRef&, int, bool) {}
void BuffDebuffManager::PurpleNova(const NodeRef&, int, bool) {}
void BuffDebuffManager::CrossBomb(const NodeRef&, int) {}
void BuffDebuffManager::CrossBombX(const NodeRef&, int) {}
void BuffDebuffManager::BigBangNova(const NodeRef&, int) {}
void BuffDebuffManager::SurpriseBox() {}
void BuffDebuffManager::PalmLeafFan(Character&, const NodeRef&) {}
void BuffDebuffManager::SoulPiece() {}
void BuffDebuffManager::Execution() {}
