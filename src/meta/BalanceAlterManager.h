#pragma once

#include "data/OfferTypes.h"
#include "dungeon/PerRoom.h"
#include "engine/Routine.h"
#include "framework/Managers.h"

// A camp fire keeps it.
struct BalanceRun {
    BalanceAlterType subject = BalanceAlterType::Total;  // of all altars of the run; Total: nobody knows yet
    PerRoom<bool> used;
    float EnemyHPRate = 1;
};

// The altar at which a coin decides, even odds, between a blessing and a curse that the hero has both read.
class BalanceAlterManager : public Singleton<BalanceAlterManager>, public BalanceRun {
public:
    BalanceAlterType BalanceType();
    std::string TextOf(bool isBless);          // what it would change for him, as he is now
    bool IsDeadly();                           // the curse would take his last point
    bool IsUsed();                             // in this room
    void BalanceAlterOn();
    void BalanceAlterClear() { subject = BalanceAlterType::Total; }  // home again

    void KeepRun() { atFire = *this; }
    void RestoreRun() { static_cast<BalanceRun&>(*this) = atFire; }

private:
    Routine Flip();
    Routine Bless();
    void Curse();
    BalanceRun atFire;
};
