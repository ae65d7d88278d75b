#pragma once

#include "engine/Records.h"
#include "engine/Routine.h"
#include "engine/Saved.h"
#include "framework/Managers.h"
#include "meta/RewardOfferManager.h"

struct ChestData {
    FIELD(int, experience, 0);
    FIELD(int, gold, 0);
    FIELD(int, hourglasses, 0);
    FIELD(int, hp, 0);
    FIELD(int, shield, 0);
    FIELD(float, shieldRate, 0);
};

ENUM(ChestGift, Gold, Hourglass, Buff, Total);

// The treasure chest in the camp. It is full again some time after each gift, and grows with every one. From its fifth level
// on it also gives half an hour of more health, by the trusted clock.
class TreasureManager : public Singleton<TreasureManager> {
public:
    void OnFirstFrame() override { Start(WatchBuff()); }

    static constexpr int maxLevel = 8, buffUnlockLevel = 4;
    static const ChestData& DataOf(int level);
    static int ChestLevel();                   // follows from its experience
    static int ChestExperience();

    static bool IsUnlocked(ChestGift gift) { return gift != ChestGift::Buff || ChestLevel() >= buffUnlockLevel; }
    static RewardOfferType OfferOf(ChestGift gift);
    bool Take(ChestGift gift, const std::function<void()>& again = [] {});  // if it is ready. Else he is told, or signed in and served `again`

    // ---- What RewardOfferGrants hands over ----
    static int GoldReward() { return DataOf(ChestLevel()).gold; }
    static int HourglassReward() { return DataOf(ChestLevel()).hourglasses; }
    static void GrantTreasureBuff();           // half an hour from now
    static void AddTreasureChestExperience();  // for each gift

    // ---- The buff ----
    bool IsBuffOn() const { return buffOn; }
    void BuffOff();                            // the next hero gets it anew
    int MinutesLeft() const;
    void KeepRun() { hpAtFire = PlusHP; }
    void RestoreRun() { if (buffOn) PlusHP = std::max(PlusHP, hpAtFire); }  // some blessings burn it
    int PlusHP = 0, PlusShield = 0;            // what it adds now
    float PlusShieldRate = 0;                  // percent

private:
    Routine WatchBuff();
    void BuffOn();
    bool buffOn = false;
    int hpAtFire = 0;
    static inline Saved<int> storedLevel{"ChestLevel"}, experience{"ChestExperience"};
    static inline Saved<DateTime> TreasureBuffTime{"TreasureBuffTime"};  // its end
};
