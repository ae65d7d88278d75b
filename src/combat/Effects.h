#pragma once

#include <functional>

#include "data/EffectTypes.h"
#include "dungeon/Node.h"
#include "engine/Sound.h"

class Character;
class Enemy;

// What the effects of blessings have in common, beside characters/Hits.h and characters/Foes.h.

void Show(Particles kind, const NodeRef& cell, const SoundClip& sound = nullptr);
float TurnTo(Direction way);                         // degrees, for a picture that is drawn to the left

// Who still flashes from another effect, or is immortal, feels nothing.
bool FeelsEffects(const Character& victim);
void HurtByEffect(Character& victim, int damage);

// Hurts the monster on a cell by a share of the hero's damage, if such a blow lands: it can be blocked, and spends a
// first block.
void StrikeCell(const NodeRef& cell, float rate);

void SendDouble();                                   // of the hero: it strikes somebody from beside him, and is gone

// ---- Lightning ----

void ShowSpark(Vec2 from, Vec2 to, Particles kind = Particles::StaticEffect);

// It leaps on, each time to the nearest foe that it hasn't struck yet, also from where a dead one stood:
//     Unleash(foe, {.most = 6, .rate = 0.3f});
struct Chain {
    int most = 4, reach = 3;                         // foes; cells from one to the next
    float rate = 1;                                  // of the hero's damage
    float flight = 0.1f;                             // s, from one to the next
    std::function<void(Enemy& foe)> also = {};       // befalls those who live on
    Particles spark = Particles::StaticEffect;
};
void Unleash(Enemy& first, const Chain& chain);
