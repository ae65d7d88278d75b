#pragma once

#include "characters/Character.h"
#include "characters/Foes.h"

// What everything that hurts somebody has in common: blows, shots, traps, poison, effects.

// Takes damage from the shield while there is one, else from the HP; nothing passes from one into the other. The
// victim's own rules apply, and may end it. False: nothing was left to take.
bool Hurt(Character& victim, int damage);

// The same in steps, for a blow that takes more than once from what it met first.
class Pool {
public:
    explicit Pool(Character& owner) : owner(owner), isShield(owner.Shield() > 0) {}
    int Points() const { return isShield ? owner.Shield() : owner.HP(); }
    void Take(int damage) const;
    void Settle() const;  // not below 0

private:
    Character& owner;
    bool isShield;
};

bool Chance(float percent);

void ShowNumber(const Character& victim, int damage, DamageTarget kind);  // it rises from him, unless the player turned that off

void Heal(Player& hero, int points);                      // up to his maximum

// ---- Of the hero's own hits ----

int BookBonus(const Character& victim);                   // 1 on monsters that the book knows by heart
void StealLife(Player& hero, Vec2 victim);                // by chance, 1 HP
bool BreakObstacle(Object& thing, const NodeRef& node);   // pots; stones too with the hammer
void ThrowSpear();                                        // a blessing's, when he has one
void KillEffects(const NodeRef& node, Vec2 place);        // what blessings let happen where a monster died
