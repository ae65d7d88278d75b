#include <filesystem>

#include "Pose.h"
#include "characters/HeroTokens.h"
#include "data/PlayerTypes.h"
#include "meta/Infomation.h"

// For the eyes: each hero in the running game, in both skins: he stands there with all that he can gather, strikes,
// charges, and casts.
//     build/tests --gtest_also_run_disabled_tests --gtest_filter='*HeroPictures*'
// writes pictures/Monk_0_Blow.png and so on. ONLY=Monk in the environment takes that one.
TEST(HeroPictures, DISABLED_Take) {
    Camp camp;
    Screen::Open(540, 960, true);
    Play& play = camp.play;
    EnterFirstRoom(play);

    auto begin = [&](Player& hero) {
        Pose({{1, 0}, {2, 0}, {1, 1}, {0, 2}, {-2, 0}});
        if (hero.tokens) hero.tokens->Count(4);
        play.Wait(1);
    };
    std::filesystem::create_directory("pictures");
    const char* only = std::getenv("ONLY");
    for (PlayerType type : Kinds<PlayerType>()) {
        const std::string name(Name(type));
        if (only && only != name) continue;
        for (int skin : {0, 1}) {
            services.Game->SwitchPlayer(type);
            Player& hero = *services.Game->CurPlayer();
            services.Progression->ShowSkin(hero, skin);
            auto shot = [&](const char* what) { play.Shot("pictures/" + name + "_" + std::to_string(skin) + "_" + what + ".png"); };
            begin(hero);
            shot("0Stand");
            EXPECT_EQ(Script::Do("press Right"), "ok");
            play.Wait(0.05);
            EXPECT_EQ(Script::Do("release Right"), "ok");
            play.Wait(0.1), shot("1Blow");
            play.Wait(0.1), shot("2Blow");
            play.Wait(1);
            begin(hero);
            EXPECT_EQ(Script::Do("press Right"), "ok");
            play.Wait(hero.GetSkillTime() + 0.1), shot("3Charge");
            EXPECT_EQ(Script::Do("release Right"), "ok");
            for (const char* moment : {"4Skill", "5Skill", "6Skill"}) play.Wait(0.13), shot(moment);
            play.Wait(1.5);
        }
    }
}
