#pragma once

#include "engine/Saved.h"
#include "framework/Managers.h"

ENUM(PriestBless, Attack, HP, Shield, Total);

// What he adds now. A camp fire keeps it.
struct PriestRun {
    int PlayerHP = 0, PlayerShield = 0, AttackDamage = 0;
};

// The priest blesses each hero for the abyss, by levels that the hero buys for good with the points that he gained there. He
// also lifts the abyss's curse.
class PriestManager : public Singleton<PriestManager>, public PriestRun {
public:
    static constexpr int blessMaxLevel = 10;
    static int LevelOf(PriestBless bless);     // of the hero who plays
    static int ValueAt(PriestBless bless, int level);
    static int ValueOf(PriestBless bless) { return ValueAt(bless, LevelOf(bless)); }
    static int NeedPoints(PriestBless bless) { return 2 * (LevelOf(bless) + 1); }  // for the next level
    static Saved<int>& Points();
    static bool MayLevelUp();                  // only before a run begins
    static bool CanLevelUp(PriestBless bless);
    void LevelUp(PriestBless bless);

    void BlessInit();                          // the blessing ends
    void GetBless();                           // on the way into the abyss, before his health is filled
    bool IsBlessed() const { return isBlessed; }
    void KeepRun() { atFire = *this; }
    void RestoreRun() { static_cast<PriestRun&>(*this) = atFire; }

    void OpenPurify();
    void Lift();                               // the curse, until he is home again
    bool Purify() const { return isPurified; }
    OPERATIONS(OpenPurify);

private:
    static Saved<int>& Stored(PriestBless bless);
    PriestRun atFire;
    bool isBlessed = false, isPurified = false;
};
