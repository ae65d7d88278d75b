#include "data/ArcadeCoinEconomy.h"

#include <gtest/gtest.h>
#include <stdlib.h>

namespace {

struct Coins : IArcadeCoinState {
    int CoinCount() const override { return count; }
    int Capacity() const override { return 5; }
    int OfferAllowance() const override { return allowance; }
    DateTime FullChargeTime() const override { return full; }
    void FullChargeTime(DateTime time) override { full = time; }
    std::optional<DateTime> TryGetTrustedTime() const override { return now; }
    void RequestTrustedTime() override { ++requests; }
    void AddCoins(int delta) override { count += delta; }

    int count = 5, allowance = 3, requests = 0;
    DateTime full{2025, 3, 1};
    std::optional<DateTime> now = DateTime(2025, 3, 30, 0, 30, 0, DateTime::Kind::Utc);
};

class ArcadeCoinEconomyTest : public testing::Test {
protected:
    // Half past midnight in UTC; in half an hour the clocks there go forward.
    void SetUp() override { setenv("TZ", "Europe/Berlin", 1), tzset(); }
    void TearDown() override { unsetenv("TZ"), tzset(); }

    void Wait(double hours) { coins.now = *coins.now + hours * 3600; }
    Coins coins;
    ArcadeCoinEconomy economy{coins};
};

TEST_F(ArcadeCoinEconomyTest, CoinsComeBackOneAnHour) {
    EXPECT_TRUE(economy.TryChangeCoins(-1));
    EXPECT_TRUE(economy.TryChangeCoins(-1));
    EXPECT_EQ(coins.full, *coins.now + 2 * 3600);
    const struct { double wait; int count; } steps[] = {{0.99, 3}, {0.02, 4}, {0.98, 4}, {0.02, 5}, {9, 5}};
    for (auto& step : steps) {
        Wait(step.wait);
        EXPECT_TRUE(economy.TrySynchronize());
        EXPECT_EQ(coins.count, step.count) << step.wait;
    }
    EXPECT_FALSE(economy.TryChangeCoins(1));
    coins.full = *coins.now + 1e9;  // as a wrong clock had it
    EXPECT_TRUE(economy.TrySynchronize());
    Wait(5);
    EXPECT_TRUE(economy.TrySynchronize());
    EXPECT_EQ(coins.count, 5);
    coins.now.reset();
    EXPECT_FALSE(economy.TryChangeCoins(-1));
    EXPECT_EQ(coins.count, 5);
    EXPECT_EQ(coins.requests, 1);
}

TEST_F(ArcadeCoinEconomyTest, DaylightSavingMovesNoCoin) {
    coins.now = coins.now->ToLocal();
    EXPECT_TRUE(economy.TryChangeCoins(-3));
    coins.full = *DateTime::Parse(coins.full.ToLocal().Text());  // as a save gives it back
    coins.now = (coins.now->ToUtc() + 1.5 * 3600).ToLocal();     // the clock says 2.5 hours
    EXPECT_TRUE(economy.TrySynchronize());
    EXPECT_EQ(coins.count, 3);
}

TEST_F(ArcadeCoinEconomyTest, OffersACoinThatIsNotAboutToCome) {
    EXPECT_FALSE(economy.TryCaptureOfferReward());
    EXPECT_TRUE(economy.TryChangeCoins(-1));
    EXPECT_TRUE(economy.CanReceiveOfferReward());
    auto plan = economy.TryCaptureOfferReward();
    ASSERT_TRUE(plan);
    EXPECT_EQ(plan->CoinBase, 4);
    EXPECT_EQ(plan->CoinTarget, 5);
    EXPECT_EQ(plan->TimeTarget, *coins.now);
    EXPECT_EQ(plan->AllowanceTarget, 2);
    EXPECT_EQ(coins.count, 4);
    Wait(58.5 / 60);
    EXPECT_FALSE(economy.CanReceiveOfferReward());
}

}  // namespace
