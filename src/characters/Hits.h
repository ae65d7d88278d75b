#pragma once

#include "characters/Character.h"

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

// ---- The hero's health. Who may have which, and what becomes of it, is known here and nowhere else. ----

// A gift of health. Most say one thing:
//     Give(hero, {.heal = 2});
//     Give(hero, {.heal = 1, .isFood = true, .from = Gain::Heart});             // a heart that lay on the floor
//     Give(hero, {.shield = 2, .asHP = 5, .asStrength = 5});                    // worth more to some
//     hero.MaxHP -= Give(hero, {.maxHP = 1, .from = Gain::Good});               // and the shop adds it to its own account
struct Gain {
    int heal = 0;                                         // up to his maximum
    int maxHP = 0;                                        // more at most, and at once
    int shield = 0;
    bool isFood = false;                                  // a meal, even for one whom it doesn't heal
    enum Source { Effect, Heart, Good } from = Effect;    // a Heart was found, a Good bought: purple hearts add a shield
    // What it is to those for whom health means something else
    int asShield = from == Effect ? heal + maxHP : maxHP; // the dark swordsman has no HP; hearts don't heal him
    int asHP = shield;                                    // the berserker has no shield
    bool raisesBerserker = false;                         // that raises his maximum, too
    int asStrength = maxHP + shield;                      // attack, for who made a pledge with the devil
};
int Give(Player& hero, const Gain& gain);                 // by how much his maximum rose

// What may keep a hit from him. Whoever is invulnerable or dead feels none.
struct Guards {
    enum : int {
        Flash = 1,                                        // from a trap or an effect: nothing else of that kind hurts him now
        Blink = 2,                                        // the same, from a blow
        Barrior = 4, Pet = 8, Tom = 16, StoneBoots = 32,  // take it for him
        Blessings = 64,                                   // change it, block it by his shield rate, and answer it
        Parry = 128,                                      // of who sees it come
        // A trap names what else helps against it: Guards::Trap | Guards::Barrior | Guards::Pet
        Trap = 256 | Flash,
        // A monster's
        Wound = Flash | Blink | Barrior,                  // only a barrier stops it, and no blessing answers
        Unseen = Wound | Blessings,                       // out of nowhere
        All = Unseen | Parry,
    };
};

//     Harm(hero, {.damage = GetDamage(), .by = this, .from = place});           // a blow
//     Harm(hero, {.by = this, .guards = Guards::Wound});                        // a cloud of poison
//     Harm(hero, {.cause = "AlterType_Laser", .guards = 0});                    // nothing helps
// HP that he pays for a skill are no harm: SetHP, then HPReduce.
struct Hit {
    int damage = 1;
    std::string_view cause = {};                          // the text that tells what killed him; empty: the monster's name
    Ref<Enemy> by = nullptr;                              // none: a trap, an effect, a fall
    std::optional<Vec2> from = {};                        // if not from where that monster stands
    int guards = Guards::All;
};
bool Harm(Player& hero, const Hit& hit);                  // false: nothing reached him
bool Ward(Player& hero, int guards, int damage = 1);      // one of those that take a hit for him does so, and is seen
bool Block(Player& hero);                                 // by chance
void ShowGuard(const Character& guarded, Particles effect = Particles::PerfectShield);

// ---- Of the hero's own hits ----

int BookBonus(const Character& victim);                   // 1 on monsters that the book knows by heart
void StealLife(Player& hero, Vec2 victim);                // by chance, 1 HP
bool BreakObstacle(Object& thing, const NodeRef& node);   // pots; stones too with the hammer
void ThrowSpear();                                        // a blessing's, when he has one
void KillEffects(const NodeRef& node, Vec2 place);        // what blessings let happen where a monster died

// ---- Wide effects ----

// Calls `strike` for each foe in the room that stands in the area and can be struck now: for monsters, then ghosts,
// then the ghost king, whose place is that of his core. Any of them may die of it, others too.
enum FoeKinds { Monsters = 1, Ghosts = 2, GhostKing = 4, AllFoes = 7 };
using Area = std::function<bool(const Node& cell)>;
void ForEachFoe(const Area& area, const std::function<void(Enemy& foe, const NodeRef& place)>& strike, int kinds = AllFoes);
Area Around(const NodeRef& centre, int cells);            // a square
