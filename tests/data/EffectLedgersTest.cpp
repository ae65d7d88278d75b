#include "data/EffectLedgers.h"

#include <gtest/gtest.h>

#include "data/BuffTypes.h"

namespace {

using enum BuffType;

TEST(TimedEffectLedger, CapsValuesAndEndsThem) {
    TimedEffectLedger<BuffType> ledger({Poison, Burn, Freeze}, 10, 5);
    ledger.Add(Poison, 3, 2);
    ledger.Add(Poison, 4, 1);
    EXPECT_EQ(ledger.GetValue(Poison), 5);
    EXPECT_EQ(ledger.GetDuration(Poison), 2);
    ledger.Add(Burn, 2.5f);
    ledger.Add(Freeze, 3.5f, 0);  // stays
    EXPECT_EQ(ledger.GetDuration(Burn), 10);
    EXPECT_EQ(ledger.SumActiveRounded([](BuffType type) { return type != Poison; }), 2 + 4);

    std::vector<BuffType> expired;
    ledger.Advance(1.5f, &expired);
    EXPECT_EQ(ledger.ActiveCount(), 3);
    ledger.Advance(0.5f, &expired);
    EXPECT_EQ(expired, std::vector{Poison});
    ledger.Advance(100);
    EXPECT_TRUE(ledger.IsActive(Freeze));
    EXPECT_EQ(ledger.ActiveCount(), 1);
    EXPECT_TRUE(ledger.Remove(Freeze));
    EXPECT_FALSE(ledger.Remove(Shield));
    EXPECT_THROW(ledger.Add(Shield, 1), KeyNotFoundError);
}

TEST(ActiveModifierLedger, MultipliesWhatIsOn) {
    ActiveModifierLedger<BuffType> ledger({Poison, Burn}, 1.25f, 2);
    EXPECT_EQ(ledger.ApplyCombined(10), 10);
    EXPECT_EQ(ledger.Activate(Poison, 7), 2);
    EXPECT_EQ(ledger.Activate(Shield, 1.5f), 1.5f);
    EXPECT_EQ(ledger.ApplyCombined(10), 30);
    EXPECT_EQ(ledger.Apply(Burn, 10), 10);
    EXPECT_EQ(ledger.Activate(Burn), 1.25f);
    EXPECT_TRUE(ledger.Deactivate(Poison));
    EXPECT_EQ(ledger.GetValue(Poison), 1.25f);
    EXPECT_FALSE(ledger.Deactivate(Freeze));
    EXPECT_EQ(ledger.ActiveCount(), 2);
}

TEST(LevelEffectLedger, GrowsByLevel) {
    LevelEffectLedger<BuffType> ledger({Poison, Burn}, 4, 0.1f);
    EXPECT_EQ(ledger.TryAddLevel(Poison, 3), 3);
    EXPECT_FLOAT_EQ(ledger.Apply(Poison, 10), 13);
    EXPECT_EQ(ledger.TryAddLevel(Poison, 3), 4);
    EXPECT_EQ(ledger.TrySetLevel(Burn, -3), 0);
    EXPECT_EQ(ledger.TryAddLevel(Burn, -2), -2);
    EXPECT_FLOAT_EQ(ledger.GetEffect(Burn), -0.2f);
    EXPECT_FLOAT_EQ(ledger.ApplyCombined(10), 14);
    EXPECT_EQ(ledger.TryAddLevel(Shield, 1), std::nullopt);
    EXPECT_EQ(ledger.ActiveCount(), 1);
}

}  // namespace
