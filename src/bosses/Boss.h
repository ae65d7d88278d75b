#pragma once

#include "enemies/Monster.h"
#include "engine/Sound.h"

// Whoever a stage ends with. He thinks as all monsters do, and has attacks of his own besides, each on its own clock:
//
//     void Boss_VoidKnight::StartAttacks() {
//         Attack(Repeat({.pause = [this] { return thunderTime; }, .attack = [this] { return Thunder(); }, .holdsStill = true}));
//     }
//
// They begin anew each time when he is switched on, and end at his death, with all that is red on the floor.
class Boss : public Enemy_LongDistance {              // two of them shoot
public:
    void OnEnabled() override;
    void OnDisabled() override;
    void HPDecrease() override;
    bool StrikesFromAfar() const override { return false; }
    std::vector<Danger::Cell> Threatened(float seconds) override { return Monster::Threatened(seconds); }
    void EndAttacks();                                 // until he is switched on again

    FIELD(SoundClip, cry, nullptr);                    // is heard with his card

    // What a player sees of the fight, and programs that play
    virtual int Phase() const { return 0; }
    virtual std::string_view Demand() const { return ""; }  // what helps against him now, where no cell is red: "LookAway"
    virtual std::vector<NodeRef> WeakCells() const;    // where he can be struck now; none: not now

protected:
    struct AttackLoop {
        std::function<float()> pause;                  // s, before each
        std::function<Routine()> attack;
        bool holdsStill = false;                       // a skill: he stands for it, and it waits for his blow to end
    };
    Routine Repeat(AttackLoop loop);                   // who is frozen or pushed when his turn comes loses it
    RoutineHandle Attack(Routine routine);             // it ends with him
    RoutineHandle UseSkill(Routine skill, bool huntsOn = true);  // as all monsters do; it ends with him, too
    RoutineHandle skillInUse;                          // the last one
    void PlaceOn(const NodeRef& cell);                 // he is there at once, or beside whoever stands there
    Routine SwingSword();                              // lifted for a second; then it is stuck in the floor, and he is open
    static constexpr float swordTime = 1.3f;           // s, until it hits
    Routine Burn(Area area, int guards);               // a ray: it stays, and strikes once, also if something takes that for him
    static constexpr float rayTime = 0.5f;             // s
    static void ShowRay(Particles ray, float drawn, const NodeRef& from, ::Direction way, Vec2 off = {});  // to the wall; its picture is so long

    virtual bool IsBossHere() const;                   // else he is one of many, with a bar over his head
    virtual void StartAttacks() {}
    virtual void ResetScene([[maybe_unused]] bool isOn) {}  // hands, marks, lights: a frame after he was switched on or off
    virtual void Fallen() {}                           // for good: what that is worth
    void SentBack() override;

private:
    Routine ResetLater(int version, bool isOn);
    std::vector<RoutineHandle> attacks;
};
