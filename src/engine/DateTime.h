#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// A date with a time of day, from year 1 to 9999, to seven digits of a second. It knows whether it is meant in UTC, in
// the device's time zone, or left open.
//
// Times are compared, and differ, as they stand on the clock. Where a zone's daylight saving may lie between two of
// them, use UTC.
class DateTime {
public:
    enum class Kind { Unspecified, Utc, Local };

    constexpr DateTime() = default;  // the earliest there is
    explicit DateTime(int year, int month, int day, int hour = 0, int minute = 0, double second = 0,
                      Kind kind = Kind::Unspecified);
    static constexpr DateTime Latest() { return DateTime(3'155'378'975'999'999'999, Kind::Unspecified); }

    static DateTime UtcNow();
    static DateTime Now() { return UtcNow().ToLocal(); }
    static void SetUtcNow(DateTime now);  // from here on it goes with the real time of the game's clock

    DateTime ToUtc() const;    // one left open is taken as local
    DateTime ToLocal() const;  // one left open is taken as UTC
    DateTime As(Kind other) const { return DateTime(ticks, other); }  // the same numbers
    Kind GetKind() const { return kind; }
    double Offset() const;     // s, from UTC at this moment; of one left open the device's

    int Day() const;
    int DayOfWeek() const;  // 0 is Sunday
    int Hour() const { return static_cast<int>(ticks / (3600 * second) % 24); }
    int Minute() const { return static_cast<int>(ticks / (60 * second) % 60); }
    int Second() const { return static_cast<int>(ticks / second % 60); }
    int Millisecond() const { return static_cast<int>(ticks / (second / 1000) % 1000); }
    DateTime Date() const { return DateTime(ticks - ticks % (24 * 3600 * second), kind); }
    DateTime WholeSeconds() const {
        DateTime whole = *this;
        whole.ticks -= ticks % second;
        return whole;
    }

    DateTime operator+(double seconds) const;  // stops at the earliest and the latest
    DateTime operator-(double seconds) const { return *this + -seconds; }
    double operator-(DateTime other) const { return static_cast<double>(ticks - other.ticks) / second; }  // s
    std::strong_ordering operator<=>(const DateTime& other) const { return ticks <=> other.ticks; }
    bool operator==(const DateTime& other) const { return ticks == other.ticks; }

    // "2025-03-01T10:00:00.0000000", then "Z" in UTC, the offset as "+09:00" in local time, or nothing. `WithOffset`
    // writes an offset in any case.
    std::string Text() const;
    std::string TextWithOffset() const;
    static std::optional<DateTime> Parse(std::string_view text);  // these forms alone; one with an offset becomes local
    std::string Text(const char* pattern) const;                  // "%Y-%m-%d", as strftime has it

    std::int64_t UnixMilliseconds() const;  // of one in UTC

private:
    constexpr explicit DateTime(std::int64_t ticks, Kind kind) : ticks(ticks), kind(kind) {}
    std::int64_t UnixSeconds() const;
    static constexpr std::int64_t second = 10'000'000;
    std::int64_t ticks = 0;  // since the year 1 began
    std::optional<double> offset;  // of a local time where it is known: in autumn an hour comes twice
    Kind kind = Kind::Unspecified;
};
