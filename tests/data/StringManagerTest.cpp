#include "data/StringManager.h"

#include <gtest/gtest.h>

#include "data/InterfaceTypes.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/draw/Font.h"
#include "engine/ui/Canvas.h"
#include "meta/Infomation.h"

namespace {

TEST(StringManagerTest, TextsFollowTheLanguage) {
    Device::facts.language = "ko", Device::facts.region = "KR";
    Object& scene = Object::Make("Managers");
    auto& strings = scene.Add<StringManager>();
    auto& profile = scene.Add<Infomation>();  // of a new player
    auto &title = scene.Add<Text>(), &own = Object::Make("Language").Add<Text>();
    title.Key("SwordMan");
    strings.StringChange(own, "SwordMan", LanguageCode::Korea);
    Engine::Frame(0.1);
    struct Case { LanguageCode language; const char *text, *font; };
    for (auto& [language, text, font] : {Case{LanguageCode::Korea, "검사", "ko"},
                                         {LanguageCode::USA, "Swordsman", "en"},
                                         {LanguageCode::Taiwan, "劍士", "zh-TW"},
                                         {LanguageCode::Korea, "검사", "ko"}}) {
        if (profile.SelectedLanguage() != language) profile.SelectedLanguage(language);
        EXPECT_EQ(title.Get(), text);
        EXPECT_EQ(strings.GetString("SwordMan"), text);
        EXPECT_EQ(Fonts::Language(), font);
        EXPECT_EQ(own.Get(), "검사");
        EXPECT_EQ(strings.GetString("No such id"), "No such id");
    }
    Device::facts.language = Device::facts.region = "";
}

TEST(StringManagerTest, KnowsTheLanguageOfTheDevice) {
    struct Case { const char *language, *region; LanguageCode code; };
    for (auto& [language, region, code] : {Case{"en", "GB", LanguageCode::USA},
                                           {"pt", "BR", LanguageCode::Portugal},
                                           {"zh", "HK", LanguageCode::Taiwan},
                                           {"zh", "CN", LanguageCode::China},
                                           {"zh", "", LanguageCode::USA},
                                           {"pl", "PL", LanguageCode::USA},
                                           {"", "", LanguageCode::USA},
                                           {"id", "", LanguageCode::Indonesia}})
        EXPECT_EQ(LanguageOf(language, region), code) << language << region;
}

}  // namespace
