#include "engine/DateTime.h"

#include <gtest/gtest.h>

#include <ctime>

#include "engine/Clock.h"

namespace {

using Kind = DateTime::Kind;

// One hour before UTC, in summer two; spelled out, since a bare machine knows no cities.
struct CentralEurope {
    CentralEurope() { setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1), tzset(); }
    ~CentralEurope() { unsetenv("TZ"), tzset(); }
};

TEST(DateTime, TextKeepsEveryDigitAndTheZone) {
    CentralEurope zone;
    struct Case {
        DateTime time;
        const char *text, *withOffset;
    };
    const Case cases[] = {
        {DateTime(), "0001-01-01T00:00:00.0000000", "0001-01-01T00:00:00.0000000+01:00"},
        {DateTime::Latest(), "9999-12-31T23:59:59.9999999", "9999-12-31T23:59:59.9999999+01:00"},
        {DateTime(2024, 2, 29, 6, 7, 8.1234567, Kind::Utc), "2024-02-29T06:07:08.1234567Z", "2024-02-29T06:07:08.1234567+00:00"},
        {DateTime(2025, 7, 1, 10, 0, 0, Kind::Local), "2025-07-01T10:00:00.0000000+02:00", "2025-07-01T10:00:00.0000000+02:00"},
        {DateTime(2025, 1, 1, 10, 0, 0, Kind::Local), "2025-01-01T10:00:00.0000000+01:00", "2025-01-01T10:00:00.0000000+01:00"},
    };
    for (const Case& test : cases) {
        EXPECT_EQ(test.time.Text(), test.text);
        EXPECT_EQ(test.time.TextWithOffset(), test.withOffset);
        auto parsed = DateTime::Parse(test.text);
        ASSERT_TRUE(parsed) << test.text;
        EXPECT_EQ(*parsed, test.time) << test.text;
        EXPECT_EQ(parsed->GetKind(), test.time.GetKind()) << test.text;
    }
    EXPECT_EQ(DateTime::Parse("2025-07-01T10:00:00.0000000-03:30")->ToUtc(), DateTime(2025, 7, 1, 13, 30));
    for (const char* wrong : {"", "2025-07-01", "2025-02-29T10:00:00.0000000", "2025-7-01T10:00:00.0000000",
                              "2025-07-01T10:00:00.0000000+2", "2025-07-01T10:00:00.0000000Zulu"})
        EXPECT_FALSE(DateTime::Parse(wrong)) << wrong;
}

TEST(DateTime, CountsOnTheClockAndThroughDaylightSaving) {
    CentralEurope zone;
    DateTime before(2025, 3, 30, 1, 30, 0, Kind::Local);  // half an hour later the clocks are set forward
    EXPECT_EQ((before.ToUtc() + 3600).ToLocal(), DateTime(2025, 3, 30, 3, 30));
    for (int hour : {0, 1}) {  // half past two comes twice in autumn
        const DateTime utc(2025, 10, 26, hour, 30, 0, Kind::Utc);
        EXPECT_EQ(utc.ToLocal(), DateTime(2025, 10, 26, 2, 30));
        EXPECT_EQ(DateTime::Parse(utc.ToLocal().Text())->ToUtc(), utc);
    }
    EXPECT_EQ(DateTime(2025, 3, 30) - DateTime(2025, 2, 28), 30 * 24 * 3600);
    EXPECT_EQ(DateTime(2025, 3, 1) - 0.5, DateTime(2025, 2, 28, 23, 59, 59.5));
    EXPECT_EQ((DateTime(2025, 12, 31, 23) + 7200).Date(), DateTime(2026, 1, 1));
    EXPECT_EQ(DateTime() - 1, DateTime());
    EXPECT_EQ(DateTime::Latest() + 1, DateTime::Latest());
    EXPECT_EQ(DateTime(2025, 3, 2).DayOfWeek(), 0);
    EXPECT_EQ(DateTime(1970, 1, 2, 0, 0, 0.5, Kind::Utc).UnixMilliseconds(), 86'400'500);
}

TEST(DateTime, NowGoesWithTheClockDrivenByHand) {
    const bool wasByHand = Clock::IsDrivenByHand();
    Clock::DriveByHand();
    DateTime::SetUtcNow(DateTime(2025, 1, 1));
    Clock::Pass(90);
    EXPECT_EQ(DateTime::UtcNow(), DateTime(2025, 1, 1, 0, 1, 30));
    Clock::DriveByHand(wasByHand);
}

}  // namespace
