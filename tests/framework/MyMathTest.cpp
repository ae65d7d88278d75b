/*
 * Pins down the framework's own rounding and trigonometry, which differ from the standard
 * functions, so the expected numbers must not be replaced by exact ones.
 */
#include "framework/MyMath.h"

#include <gtest/gtest.h>

#include <limits>

namespace {

TEST(MyMath, RoundsAtTheFirstDecimalAndTowardsZero) {
    // Negative values go towards zero in all three columns: -0.6 gives 0 and -2.7 gives -2, even
    // for floor. A value too large for an int ends at the largest one, and not-a-number gives 0.
    const struct { float value; int floor, ceil, round; } cases[] = {
        {0, 0, 0, 0},       {0.05f, 0, 1, 0},  {0.5f, 0, 1, 1},     {1.01f, 1, 2, 1},   {1.49f, 1, 2, 1},
        {2, 2, 2, 2},       {2.45f, 2, 3, 2},  {2.5f, 2, 3, 3},     {2.99f, 2, 3, 3},   {-0.5f, 0, 0, 0},
        {-0.6f, 0, 0, 0},   {-1.5f, -1, -1, -1}, {-2.7f, -2, -2, -2},
        {1e20f, 2147483647, 2147483647, 2147483647}, {std::numeric_limits<float>::quiet_NaN(), 0, 0, 0},
    };
    for (auto& c : cases) {
        EXPECT_EQ(MyMath::FloorToInt(c.value), c.floor) << c.value;
        EXPECT_EQ(MyMath::CeilToInt(c.value), c.ceil) << c.value;
        EXPECT_EQ(MyMath::RoundToInt(c.value), c.round) << c.value;
    }
    EXPECT_EQ(MyMath::FloorToInt(-1.5), -1);
    EXPECT_EQ(MyMath::Clamp01(7), 1);
    EXPECT_EQ(MyMath::Clamp01(-3), 0);
}

TEST(MyMath, TurnsByItsTable) {
    const struct { float angle, sine; } cases[] = {
        {1, 0.0174f}, {30, 0.5f}, {45, 0.7071f}, {65, 0.9062f}, {90, 1}, {150, 0.5f}, {210, -0.4999f}, {270, -1},
        {-90, -1}, {450, 1}, {359.5f, -0.0087f}, {0.5f, 0.0087f},
    };
    for (auto& c : cases) EXPECT_FLOAT_EQ(MyMath::Sin(c.angle), c.sine) << c.angle;
    EXPECT_EQ(MyMath::Cos(0), 1);
    // Angles this large are far beyond an int, so only the bounds of the result are checked, not
    // its value.
    for (float angle : {1e9f, -1e9f, 1e30f}) EXPECT_LE(std::abs(MyMath::Sin(angle)), 1);

    EXPECT_EQ(MyMath::Atan2(1, 0), 1.57f);
    EXPECT_EQ(MyMath::Atan2(-1, 0), -1.5707964f);
    EXPECT_EQ(MyMath::Atan2(0, -0.0f), 0);
    // An eighth of a turn is about 0.7854; the expected 0.7895 shows an approximation, which is
    // why the last check allows 0.01.
    EXPECT_FLOAT_EQ(MyMath::Atan2(1, 1), 0.7895464f);
    EXPECT_EQ(MyMath::Atan2(0, -1), MyMath::PI);
    EXPECT_NEAR(MyMath::Atan2(-1, -1), -2.3562f, 0.01f);
}

}  // namespace
