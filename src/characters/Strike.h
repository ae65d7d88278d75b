#pragma once

#include "characters/Hits.h"

// A hit of the hero, whoever deals it: a sword, a shot, a slash that hangs in the air. It says what it does beyond its
// damage; whatever a kind of hit leaves out is one switch.
struct Blow {
    int damage = 0;                            // as GetDamage() says at this moment
    float rate = 1;                            // of it, rounded up
    bool isSkill = false;
    bool frenzyOrb = true, icicle = true, iceSword = true, lifeSteal = true, book = true, pet = true, palmLeafFan = true, sound = true;
    std::optional<Particles> particle = {};    // none: as his weapon always strikes; Total: nothing is seen
    float size = 1;                            // of that
    std::optional<Vec2> place = {};            // where it is seen, if not on the target
    NodeRef from = {};                         // the cell it comes from, if not the hero's
    std::optional<Direction> direction = {};   // if not the hero's
    bool isNoSpread = false;                   // sets off no further shots
    bool isOwn = true;                         // false, an effect's: it is not reported, and its kills bring nothing
    bool echoes = false;                       // a kill sets off its effects once more, after the report
    int times = 1;                             // all of it, also what the book adds

    // A skill's leaves out what belongs to plain blows.
    static Blow OfSkill(int damage, float rate = 1) {
        return {.damage = damage, .rate = rate, .isSkill = true, .frenzyOrb = false, .iceSword = false, .pet = false, .palmLeafFan = false, .size = 1.6f};
    }
    // One that strikes many at once leaves out all but what a kill brings and the report.
    static Blow OfArea(int damage, float rate = 1) {
        Blow blow = OfSkill(damage, rate);
        blow.lifeSteal = false;
        blow.particle = Particles::Total;
        return blow;
    }
};

// What a hero adds to his blows, in the order in which it is called. The target may be dead by then, or gone.
class BlowHooks {
public:
    virtual void BeforeBlow(Character&, Blow&) {}
    virtual void AfterSteal(Character&, const Blow&) {}
    virtual void OnSurvivor(Character&, const Blow&) {}
    virtual void OnKill(Character&, const Blow&) {}
    virtual void AfterReport(Character&, const Blow&) {}
    virtual void AfterHit(Character&, const Blow&) {}
};

void Strike(Player& hero, Character& target, Blow blow, BlowHooks& hooks);
int FrenzyOrb();                               // what a blessing adds to the blow that is struck, or shot, now
