#include "data/Fill.h"

#include <gtest/gtest.h>

#include "data/InterfaceTypes.h"

namespace {

constexpr LanguageCode en = LanguageCode::USA, ko = LanguageCode::Korea, ru = LanguageCode::Russia, de = LanguageCode::Germany,
                       fr = LanguageCode::France;

TEST(Fill, GivesWhatStandsBesideAValueItsForm) {
    struct Case { LanguageCode language; const char *text, *value, *filled; };
    const char *coins = "{0} {0:монета|монеты|монет}", *steps = "{0} {0:step|steps} down", *found = "{0}을(를) 찾으면", *with = "{0}(으)로";
    for (auto& [language, text, value, filled] : {
             Case{ru, coins, "0", "0 монет"}, {ru, coins, "1", "1 монета"}, {ru, coins, "2", "2 монеты"}, {ru, coins, "5", "5 монет"},
             {ru, coins, "11", "11 монет"}, {ru, coins, "21", "21 монета"}, {ru, coins, "112", "112 монет"}, {ru, coins, "1,5", "1,5 монеты"},
             {en, steps, "1", "1 step down"}, {en, steps, "0", "0 steps down"}, {en, steps, "1.5K", "1.5K steps down"},
             {fr, "{0:pas|pas !}", "0", "pas"}, {fr, "{0:pas|pas !}", "2", "pas !"}, {de, "{0:Schritt|Schritte}", "-1", "Schritt"},
             {ko, found, "대장장이", "대장장이를 찾으면"}, {ko, found, "신관", "신관을 찾으면"}, {ko, found, "2", "2를 찾으면"},
             {ko, found, "10", "10을 찾으면"}, {ko, with, "1", "1로"}, {ko, with, "3", "3으로"}, {ko, with, "칼(불)", "칼(불)로"},
             {en, "{other} of {0}, {", "3", "{other} of 3, {"}})
        EXPECT_EQ(Fill(language, text, [&](std::string_view hole) { return hole == "0" ? std::optional<std::string>(value) : std::nullopt; }), filled);
}

TEST(Fill, WritesNumbersAsTheLanguageDoes) {
    struct Case { LanguageCode language; double number; const char* text; };
    for (auto& [language, number, text] : {Case{en, 12.345, "12.35"}, {de, 1.5, "1,5"}, {ko, 2.0, "2"}, {ru, -0.001, "0"}, {fr, -3.25, "-3,25"}})
        EXPECT_EQ(NumberText(language, number), text);
    EXPECT_EQ(CommaOf(LanguageCode::China), "，");
    EXPECT_EQ(CommaOf(de), ", ");
}

}  // namespace
