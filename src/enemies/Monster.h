#pragma once

#include "characters/Hits.h"
#include "data/EffectTypes.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "world/Danger.h"

class SoundClip;
class SoundManager;

// Which cells a blow meets. The last three turn with the monster.
ENUM(BlowShape, Target, Far, Beside, Around, Cross, Block, BlockAndSides, Line);

// A blow that comes out of nowhere, after a while of warning.
//
//     constexpr Warned spore{4, Particles::PoisonSpore, Particles::PoisonWave, &SoundManager::novaSFX, Guards::Wound, 1};
//     co_await StrikeArea(Around(cell, 1), cell, spore);
struct Warned {
    float seconds = 1;
    Particles sign = Particles::Total;         // stands in its middle until it falls
    Particles effect = Particles::Total;       // is seen there when it does
    SoundClip SoundManager::*sound = nullptr;
    int guards = Guards::All;                  // what may keep it from the hero
    int damage = 0;                            // 0: the monster's own
    bool reverses = false;                     // who is hit goes left for right, for a while
    bool isHisOwn = false;                     // it comes from the monster, whom a monk can face; else out of its middle
};

// The monsters that think alike: they wait, wander around the place where they first stood, close in on a hero whom they
// notice, line up with him and strike the cell where he stands.
//
//     Idle -> Move -> Targetting -> Fight -> Targetting ...
//
// Whatever interrupts them, a freeze, a push, the end of the floor, takes them back to Idle. Those who only stand there
// don't think, and act by routines of their own.
class Monster : public Enemy {
public:
    Monster() : stateMachine(*this) {}
    void FrameTick(float deltaTime) override;
    bool Attackable();                 // nothing else stands on the line between the hero and it

    FIELD(int, frogCount, 1);          // steps in a row, without a pause between them
    StateMachine<Monster> stateMachine;

    // What a kind adds
    virtual bool Thinks() const { return true; }
    virtual bool SparesHero() const { return false; }  // doesn't care for him, unless it is already at him
    virtual bool Wanders() const { return true; }
    virtual bool WandersTo(Tile& tile) const { return tile.IsFloorTileEnemy(); }
    virtual bool StrikesFromAfar() const { return false; }  // whenever he is in line, whatever it was about to do
    virtual bool StandsReady(bool needsFreeLine = true);    // to strike him: in line, near enough, and he stands still
    virtual bool GivesUp() const { return true; }           // when he gets too far away
    virtual bool Chase() { return false; }                  // in each moment of a chase or a blow; true: it does something else now
    virtual void Rest() {}                                  // it begins to wait
    virtual bool Wakes() { return false; }                  // it has waited; true: it does something else than hunt or wander
    virtual bool WaitsAfterBlows() const { return false; }  // before it hunts on
    virtual void SentBack() {}                              // to waiting, by a freeze or a push: poses that it held end here

    FIELD(BlowShape, blowShape, BlowShape::Target);         // all others light up, and have no sign over the head
    virtual std::vector<NodeRef> BlowCells(const NodeRef& target);  // what its blow meets, once it faces the hero
    virtual std::vector<Danger::Cell> Threatened(float seconds);    // where he can be hit, if it strikes in so many
    virtual void Face(const NodeRef& target);               // turns to whom it is about to strike; some don't
    virtual Routine Blow();                                 // the animation that strikes them
    virtual float SwingTime() const { return 0.25f; }       // s, from the start of that animation to its hit
    virtual bool IsUnstoppable() const { return false; }    // no freeze or push makes it wait; the floor's end does
    Routine StrikeArea(Area area, NodeRef at, Warned blow); // ends with the monster, unless somebody else starts it

    struct Idle;
    struct Move;
    struct Targetting;
    struct Fight;
    struct Skill;
    struct Die;

    // It stands still for this, once it has reached its cell; then it hunts on, or waits. A freeze or a push makes it wait
    // earlier, but never ends what has begun. Whoever wants to know when it is over awaits the answer.
    RoutineHandle UseSkill(Routine skill, bool huntsOn = true);

protected:
    void Wait();
    bool IsBusy() const;               // in the middle of a blow or a skill
    bool Notices(bool asksWalker);     // the hero is near enough, and not safe
    bool Hunts(bool asksWalker) { return !SparesHero() && Notices(asksWalker); }
    bool Sees(int distance) const;     // so near, and he is neither hidden, nor safe, nor on a trap's cell
    bool TakesAim(bool needsFreeLine = true);  // counts the time before a blow; true while it does
    NodeRef Approach(bool alongRow);   // the nearest cell of his row or column from which it can strike

    Routine IdleToMove();
    Routine MoveToMove();
    Routine FightAnimation();
    Routine Announce(float seconds);

private:
    Routine Perform(Routine skill, bool huntsOn, int number);
    void HuntOn();
    int skillCount = 0;
};

class Enemy_Melee : public Monster {};

// Never moves. It does one thing, again and again, and neither frost nor a stun keeps it from it.
class Enemy_Rooted : public Monster {
public:
    void OnEnabled() override;
    bool Thinks() const override { return false; }
    virtual bool Act() { return false; }       // false: never again

private:
    Routine ActAgain();
};

class Enemy_LongDistance : public Monster {
public:
    std::vector<Danger::Cell> Threatened(float seconds) override;
    FIELD(LayerMask, ProjectileCheckLayer, {});  // what its shots react to
    FIELD(EnemyProjectiles, AttackProjectilesType, EnemyProjectiles::Total);
    FIELD(float, AttackProjectilesSpeed, 1);   // units per second
    bool StrikesFromAfar() const override { return true; }
};
