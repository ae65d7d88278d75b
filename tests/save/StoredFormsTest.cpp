#include "save/StoredForms.h"

#include <gtest/gtest.h>

#include "data/PetTypes.h"
#include "data/PlayerTypes.h"

namespace {

std::string Shown(const std::optional<DateTime>& time) { return time ? time->Text("%Y-%m-%d %H:%M") : "none"; }

std::string Shown(const std::optional<PlayedTime>& time) {
    return time ? std::to_string(time->hours) + " h " + std::to_string(time->seconds) + " s" : "none";
}

}  // namespace

TEST(StoredForms, ReadWhatDevicesOfAllLanguagesWrote) {
    const std::pair<const char*, const char*> moments[] = {
        {"2025-03-01T15:20:00.0000000", "2025-03-01 15:20"}, {"2025-03-13 오후 3:20:00", "2025-03-13 15:20"}, {"2025. 3. 13. 오전 12:05:00", "2025-03-13 00:05"},
        {"3/13/2025 3:20:00 PM", "2025-03-13 15:20"}, {"13.03.2025 15:20", "2025-03-13 15:20"}, {"13/3/2025", "2025-03-13 00:00"},
        {"30/2/2025", "none"}, {"13/13/2025", "none"}, {"3:20", "none"}, {"", "none"}, {"99999999999", "none"}};
    for (const auto& [text, time] : moments) EXPECT_EQ(Shown(ReadMoment(text)), time) << text;
    EXPECT_EQ(ReadMoment(MomentText({})), DateTime());

    const std::pair<const char*, const char*> days[] = {
        {" utc-day:2025-03-01 ", "2025-03-01"}, {"utc-day:2025-3-1", "none"}, {"2025-03-01T23:00:00.0000000-05:00", "2025-03-02"},
        {"2025-03-02T01:00:00.0000000+09:00", "2025-03-02"}, {"2025-03-01T10:00:00.0000000", "2025-03-01"},
        {"2025-03-01T23:00:00-05:00", "2025-03-02"}, {"3/4/2025 10:00", "2025-04-03"}, {"never", "none"}};
    for (const auto& [text, day] : days) EXPECT_EQ(Shown(ReadDay(text)).substr(0, 10), day) << text;
}

TEST(StoredForms, ReadTheTimePlayedAndKinds) {
    struct { const char *seconds, *hours, *played; } times[] = {
        {"3599.9", "0", "0 h 3599 s"}, {"7200", "1", "3 h 0 s"}, {"1e3", "", "0 h 1000 s"}, {"", "2", "2 h 0 s"}, {"0", "1.5", "none"}, {"-1", "0", "none"},
        {"nan", "0", "none"}, {"3599", "2147483647", "2147483647 h 3599 s"}, {"3600", "2147483647", "none"}};
    for (const auto& [seconds, hours, played] : times) EXPECT_EQ(Shown(ReadPlayedTime(seconds, hours)), played) << seconds << ' ' << hours;

    EXPECT_EQ(ReadKind(" Archer ", PlayerType::DarkStalker), PlayerType::Archer);
    EXPECT_EQ(ReadKind("1", PlayerType::DarkStalker), PlayerType::Archer);
    EXPECT_EQ(ReadKind("32", PetType::Total), PetType::Total) << "in old saves he goes alone, however many pets there are by now";
    for (const char* text : {"archer", "27", "Total", "-1", "", "Archer, Magician"}) EXPECT_FALSE(ReadKind(text, PlayerType::DarkStalker)) << text;
}
