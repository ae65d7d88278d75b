#pragma once

#include "characters/Character.h"
#include "characters/Foes.h"
#include "data/EffectTypes.h"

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

// ---- The hero's health. To some it means something else, and much can keep a hit from him: only these two know. ----

// A gift of health. Most say one thing:
//     Give(hero, {.heal = 2});
//     Give(hero, {.heal = 1, .isFood = true, .from = Gain::Heart});  // it lay on the floor
//     Give(hero, {.shield = 2, .asHP = 5, .asStrength = 5});         // worth more to some
struct Gain {
    int heal = 0;                                         // up to his maximum
    int maxHP = 0;                                        // more at most, and at once
    int shield = 0;
    bool isFood = false;                                  // a meal, even for one whom it can't heal
    enum Source { Effect, Heart, Good } from = Effect;    // a Heart was found, a Good bought: with a purple heart, both shield
    // What becomes of it
    int asShield = from == Effect ? heal + maxHP : maxHP; // for the dark swordsman, who has no HP; hearts don't heal him
    int asHP = shield;                                    // for the berserker, who has no shield
    bool raisesBerserker = false;                         // it raises his maximum, too
    int asStrength = maxHP + shield;                      // for who has sworn off health with the devil: attack
};
// What it means to this hero, as he is now. It can be nothing.
struct Worth {
    int heal = 0, maxHP = 0, shield = 0, attack = 0;
};
Worth WorthOf(const Player& hero, const Gain& gain);
// By how much his maximum rose. Who keeps account of that elsewhere takes it back: `hero.MaxHP -= Give(...)`.
int Give(Player& hero, const Gain& gain);

// What may keep a hit from him. Who is invulnerable feels none.
struct Guards {
    enum : int {
        Flash = 1,                                        // he flashes from a trap or an effect
        Blink = 2,                                        // or from a blow
        Barrior = 4, Pet = 8, Tom = 16, StoneBoots = 32,  // they take it for him
        Blessings = 64,                                   // they change it, help him block it, and answer it
        Parry = 128,                                      // a monk sees it come
        BrokenArrow = 512,                                // a blessing: no trap's shot hurts him
        // A monster's
        Wound = Flash | Blink | Barrior,                  // no blessing answers
        Unseen = Wound | Blessings,                       // it comes out of nowhere
        All = Unseen | Parry,
        // A trap's. As a blow, it is his mistake, and a blood mage loses half again. It names who else helps against it:
        // Guards::Trap | Guards::Barrior | Guards::Pet
        Trap = 256 | Flash,
    };
};

//     Harm(hero, {.by = this});                                                // a monster's blow
//     Harm(hero, {.damage = 1, .by = this, .guards = Guards::Wound});          // its cloud of poison
//     Harm(hero, {.damage = 1, .cause = "AlterType_Laser", .guards = 0});      // nothing helps
// HP that he pays for a skill are no harm: SetHP, then HPReduce.
struct Hit {
    std::optional<int> damage = {};                       // none: as much as that monster always does
    std::string_view cause = {};                          // the text that tells what killed him; none: the monster's name
    Ref<Enemy> by = nullptr;                              // none: a trap, an effect, a fall
    std::optional<Vec2> from = {};                        // none: from where that monster stands
    int guards = Guards::All;
};
bool Harm(Player& hero, const Hit& hit);                  // false: nothing reached him

// Parts of it, for what does no harm
bool Ward(Player& hero, int guards, int damage = 1);      // one of those that take a hit for him does so, and is seen
bool Block(Player& hero);                                 // by chance
void ShowGuard(const Character& guarded, Particles effect = Particles::PerfectShield);

// ---- Of the hero's own hits ----

int BookBonus(const Character& victim);                   // 1 on monsters that the book knows by heart
void StealLife(Player& hero, Vec2 victim);                // by chance
void DrinkLife(Player& hero, Vec2 victim);                // 1 HP
enum class Breaks { Pots, Stones };                       // with the hammer everybody breaks both
bool BreakObstacle(Object& thing, const NodeRef& node, Breaks breaks = Breaks::Pots);
void Execute(Character& victim);                          // at once, past all rules of damage
void ThrowSpear();                                        // a blessing's, when he has one
void KillEffects(const NodeRef& node, Vec2 place);        // what blessings let happen where a monster died
