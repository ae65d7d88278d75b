#pragma once

#include "engine/DateTime.h"

// Arcade coins come back by themselves, one an hour. What counts is the moment at which they will be full again: their
// number follows from it. All times are trusted ones; results are in UTC, so that daylight saving moves no coin.
namespace ArcadeCoinRules {
constexpr int SkinTokenPurchasePrice = 10;

int GetRechargedCount(int capacity, DateTime fullChargeTime, DateTime trustedNow);
int GetTargetCount(int current, int delta, int capacity);
DateTime GetChangedFullChargeTime(
    DateTime fullChargeTime, DateTime trustedNow, int targetCount, int capacity, int appliedDelta);

// A coin is offered only when the next one is more than two minutes away.
bool HasOfferRewardWindow(int coinCount, int capacity, DateTime fullChargeTime, DateTime trustedNow);
}  // namespace ArcadeCoinRules

// Where the coins and their time are kept.
class IArcadeCoinState {
public:
    virtual ~IArcadeCoinState() = default;
    virtual int CoinCount() const = 0;
    virtual int Capacity() const = 0;
    virtual int OfferAllowance() const = 0;  // offers left today
    virtual DateTime FullChargeTime() const = 0;
    virtual void FullChargeTime(DateTime time) = 0;
    virtual std::optional<DateTime> TryGetTrustedTime() const = 0;
    virtual void RequestTrustedTime() = 0;
    virtual void AddCoins(int delta) = 0;
};

// What an offered coin will change, from and to, noted before it is granted.
struct ArcadeCoinRewardPlan {
    int CoinBase = 0, CoinTarget = 0;
    DateTime TimeBase, TimeTarget;
    int AllowanceBase = 0, AllowanceTarget = 0;
};

// Without a trusted time nothing changes; it is asked for, and a later call succeeds.
class ArcadeCoinEconomy {
public:
    explicit ArcadeCoinEconomy(IArcadeCoinState& state) : state(state) {}

    std::optional<DateTime> TrySynchronize();  // the trusted time, once the coins follow it
    bool TryChangeCoins(int requestedDelta);
    bool CanReceiveOfferReward();
    std::optional<ArcadeCoinRewardPlan> TryCaptureOfferReward();  // changes nothing

private:
    IArcadeCoinState& state;
};
