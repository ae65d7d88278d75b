#pragma once

#include "data/LootData.h"
#include "engine/Sound.h"

// What a monster has before the dungeon's level raises it.
struct EnemyData {
    FIELD(int, hp, 10);
    FIELD(int, shield, 0);
    FIELD(float, shieldRate, 0);
    FIELD(bool, firstBlock, false);           // the first hit does nothing
    FIELD(float, moveSpeed, 2.85f);           // tiles per second
    FIELD(float, moveDelayTime, 1);           // s, between two steps
    FIELD(float, attackFirstWaitTime, 0.3f);  // s, that it stands ready before the first blow
    FIELD(float, attackWaitTime, 0.3f);       // s, of warning before each blow
    FIELD(float, attackDelayTime, 1);         // s, between two blows
    FIELD(int, attackDamage, 1);
    FIELD(float, accuracy, 100);              // %
    FIELD(int, targettingDistance, 3);        // tiles
    FIELD(int, fightDistance, 1);             // tiles
    FIELD(int, experience, 1);                // towards the hero's abyss level
    FIELD(int, plusExperience, 0);            // towards the levels beyond the fifth
    FIELD(const LootData*, loot, nullptr);
    FIELD(SoundClip, voice, nullptr);         // its last one
};
