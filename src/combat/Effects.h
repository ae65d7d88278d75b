#pragma once

#include "data/EffectTypes.h"
#include "dungeon/Node.h"
#include "engine/Sound.h"

// What the effects of blessings have in common, beside characters/Hits.h and characters/Foes.h.

void Show(Particles kind, const NodeRef& cell, const SoundClip& sound = nullptr);

// Hurts the monster on a cell by a share of the hero's damage, if such a blow lands: it can be blocked, and spends a
// first block.
void StrikeCell(const NodeRef& cell, float rate);
