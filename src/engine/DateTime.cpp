#include "engine/DateTime.h"

#include <fmt/format.h>

#include <chrono>
#include <ctime>

#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Error.h"

namespace {

constexpr std::int64_t epoch = 62'135'596'800;  // the year 1970, in seconds since the year 1

// The wall clock, once it is set or goes with a clock driven by hand.
struct Anchor {
    DateTime time;
    double realTime;
};
std::optional<Anchor> anchor;
const AtStart reset(AtStart::ResetStatics, [] { anchor.reset(); });

std::tm Calendar(std::time_t unixTime) {
    std::tm date{};
    gmtime_r(&unixTime, &date);
    return date;
}

// Of the device's zone at a moment, in seconds. Whole minutes, since before there were zones each town had its own time.
double ZoneOffset(std::time_t unixTime) {
    std::tm local{};
    localtime_r(&unixTime, &local);
    return static_cast<double>(local.tm_gmtoff / 60 * 60);
}

}  // namespace

DateTime::DateTime(int year, int month, int day, int hour, int minute, double seconds, Kind kind) : kind(kind) {
    if (year < 1 || year > 9999 || month < 1 || month > 12 || day < 1 || day > 31) throw OutOfRangeError("date");
    std::tm date{};
    date.tm_year = year - 1900, date.tm_mon = month - 1, date.tm_mday = day;
    ticks = (timegm(&date) + epoch) * second;
    if (Day() != day) throw OutOfRangeError("date");  // no such day in this month
    *this = *this + (hour * 3600 + minute * 60 + seconds);
}

DateTime DateTime::UtcNow() {
    using namespace std::chrono;
    auto now = duration_cast<duration<std::int64_t, std::ratio<1, second>>>(system_clock::now().time_since_epoch());
    DateTime system(now.count() + epoch * second, Kind::Utc);
    if (!anchor && !Clock::IsDrivenByHand()) return system;
    if (!anchor) SetUtcNow(system);
    return anchor->time + (Clock::RealTime() - anchor->realTime);
}

void DateTime::SetUtcNow(DateTime now) { anchor = Anchor{now.As(Kind::Utc), Clock::RealTime()}; }

std::int64_t DateTime::UnixSeconds() const { return ticks / second - epoch; }
std::int64_t DateTime::UnixMilliseconds() const { return ticks / (second / 1000) - epoch * 1000; }

double DateTime::Offset() const {
    if (kind == Kind::Utc) return 0;
    if (offset) return *offset;
    return ZoneOffset(UnixSeconds() - static_cast<std::time_t>(ZoneOffset(UnixSeconds())));
}

DateTime DateTime::ToUtc() const { return (*this - Offset()).As(Kind::Utc); }

DateTime DateTime::ToLocal() const {
    if (kind == Kind::Local) return *this;
    const double here = ZoneOffset(UnixSeconds());
    DateTime local = (*this + here).As(Kind::Local);
    local.offset = here;
    return local;
}

int DateTime::Day() const { return Calendar(UnixSeconds()).tm_mday; }
int DateTime::DayOfWeek() const { return Calendar(UnixSeconds()).tm_wday; }

DateTime DateTime::operator+(double seconds) const {
    double whole = std::floor(seconds);
    double sum = static_cast<double>(ticks / second) + whole;
    if (sum < 0) return DateTime(0, kind);
    if (sum > static_cast<double>(Latest().ticks / second)) return Latest().As(kind);
    return DateTime(ticks + static_cast<std::int64_t>(whole) * second + std::llround((seconds - whole) * second), kind);
}

std::string DateTime::Text(const char* pattern) const {
    std::tm date = Calendar(UnixSeconds());
    char text[100];
    return std::string(text, std::strftime(text, sizeof text, pattern, &date));
}

std::string DateTime::Text() const {
    if (kind == Kind::Local) return TextWithOffset();
    std::tm date = Calendar(UnixSeconds());
    return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}.{:07}{}", date.tm_year + 1900, date.tm_mon + 1, date.tm_mday,
                       date.tm_hour, date.tm_min, date.tm_sec, ticks % second, kind == Kind::Utc ? "Z" : "");
}

std::string DateTime::TextWithOffset() const {
    int minutes = static_cast<int>(Offset()) / 60;
    return fmt::format("{}{}{:02}:{:02}", As(Kind::Unspecified).Text(), minutes < 0 ? '-' : '+', std::abs(minutes) / 60,
                       std::abs(minutes) % 60);
}

std::optional<DateTime> DateTime::Parse(std::string_view text) {
    constexpr std::size_t length = std::string_view("2025-03-01T10:00:00.0000000").size();
    std::string clock(text.substr(0, length)), zone(text.substr(clock.size()));
    std::tm date{};
    std::int64_t fraction = 0;
    if (std::sscanf(clock.c_str(), "%4d-%2d-%2dT%2d:%2d:%2d.%7ld", &date.tm_year, &date.tm_mon, &date.tm_mday, &date.tm_hour,
                    &date.tm_min, &date.tm_sec, &fraction) != 7) return std::nullopt;
    date.tm_year -= 1900, date.tm_mon -= 1;
    DateTime time((timegm(&date) + epoch) * second + fraction, Kind::Unspecified);
    if (time.Text() != clock) return std::nullopt;  // no such date, or not written like this
    if (zone.empty()) return time;
    if (zone == "Z") return time.As(Kind::Utc);

    int hours = 0, minutes = 0;
    if (zone.size() != 6 || std::sscanf(zone.c_str() + 1, "%2d:%2d", &hours, &minutes) != 2) return std::nullopt;
    double offset = (zone[0] == '-' ? -60 : 60) * (hours * 60 + minutes);
    return (time - offset).As(Kind::Utc).ToLocal();
}
