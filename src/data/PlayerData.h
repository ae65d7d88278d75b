#pragma once

#include "engine/Records.h"

// Where somebody strikes, for the eye: rows of cells, o is he himself.
struct Reach {
    FIELD(std::string, cells);
};

// What a hero starts a run with.
struct PlayerData {
    FIELD(int, hp, 10);
    FIELD(int, shield, 0);
    FIELD(float, shieldRate, 0);
    FIELD(float, moveSpeed, 2.85f);         // tiles per second
    FIELD(float, attackDelayTime, 0.5f);    // s
    FIELD(int, attackDamage, 1);
    FIELD(int, attackDistance, 1);          // tiles
    FIELD(float, skillTime, 1);             // s, to charge it
    FIELD(float, accuracy, 100);            // %
    FIELD(float, vampireRate, 0);
    FIELD(float, defencedAttackRate, 0);
    FIELD(int, difficulty, 1);              // icons beside the hero in the roster
    FIELD(const Reach*, blow, nullptr);     // whom each of his blows strikes; none: who stands ahead
    FIELD(const Reach*, skill, nullptr);    // none: it strikes nobody
};
