#pragma once

class Player;

// Health and shield that last for a time or in a place, and count in what he has at most. The dark swordsman has all of it as
// shield, the berserker as health.
struct Vigour {
    int hp = 0, shield = 0;
};
Vigour VigourOf(const Player& hero, int hp, int shield);
void Strengthen(Player& hero, const Vigour& by);
