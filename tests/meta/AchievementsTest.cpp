#include <gtest/gtest.h>

#include "Camp.h"
#include "TemporaryFolder.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/platform/Platform.h"
#include "meta/AchieveManager.h"
#include "platform/PlatformSocial.h"

namespace {

class Achievements : public testing::Test {
protected:
    Achievements() {
        Clock::DriveByHand();
        Platform::UseEmbedded(folder.path, "");
    }
    ~Achievements() override { Clock::DriveByHand(false); }

    static AchieveManager& Make() { return Object::Make("Achievements").Add<AchieveManager>(); }
    static void Pass(double seconds) {
        for (int i = 0; i < static_cast<int>(seconds * 10); ++i) Engine::Frame(0.1);
    }
    static void SignIn() {
        PlatformSocial::Authenticate(false, [](bool, const std::string&) {});
        Pass(0.3);
    }
    static std::set<std::string> Medals() {
        std::set<std::string> medals;
        auto all = Platform::games->LoadAchievements();
        Pass(0.3);
        for (auto& medal : all.Result())
            if (medal.percent >= 100) medals.insert(medal.id);
        return medals;
    }
    TemporaryFolder folder;
};

TEST_F(Achievements, ReachTiersByTheirLimits) {
    using enum Achieve;
    AchieveManager& deeds = Make();
    const struct { Achieve what; int count, tier; } cases[] = {
        {MoveTileCount, 999, 0}, {MoveTileCount, 1000, 1}, {MoveTileCount, 20000, 3}, {MoveTileCount, 2000000000, 6}, {MoveTileCount, -5, 0},
        {NoAlter, 0, 0}, {NoAlter, 1, 6},
        {FastClear, 0, 0}, {FastClear, 1801, 0}, {FastClear, 1800, 1}, {FastClear, 900, 3}, {FastClear, 1, 6}};
    for (auto [what, count, tier] : cases) {
        deeds.AchieveCountSet(what, count);
        EXPECT_EQ(deeds.TierOf(what), tier) << Name(what) << " " << count;
    }
    EXPECT_EQ(deeds.MaxAchieveCount(), 2);

    deeds.AchieveCountSet(GetGold, 2147483646);
    deeds.AchieveCountAdd(GetGold, 5);
    EXPECT_EQ(deeds.AchieveCount[GetGold], 2147483647);
    deeds.AchieveCountSet(GetGold, 3);
    deeds.AchieveCountAdd(GetGold, -10);
    EXPECT_EQ(deeds.AchieveCount[GetGold], 0);
}

TEST(Achievement, IsForQuickVictories) {
    for (bool isQuick : {true, false}) {
        Camp camp;
        ASSERT_EQ(Script::Do("enter Crossing"), "ok");
        camp.play.Wait(1).Until(&Camp::IsPlaying);
        if (!isQuick) services.Game->stageTimer += 1000;
        EXPECT_EQ(Script::Do("fell"), "ok");
        camp.play.Wait(3);
        EXPECT_EQ(AchieveManager::AchieveCount[Achieve::FastPassCount], isQuick);
        AchieveManager::AchieveCount[Achieve::FastPassCount] = 0;
    }
}

TEST_F(Achievements, AreToldToTheGamesServiceOnce) {
    AchieveManager& deeds = Make();
    deeds.AchieveCountSet(Achieve::GhostKillCount, 5);  // nobody is signed in yet
    SignIn();
    EXPECT_EQ(Medals(), std::set<std::string>());
    deeds.AchieveCountAdd(Achieve::GetGold, 20000);
    deeds.AchieveCountSet(Achieve::NoAttack, 1);
    EXPECT_EQ(Medals(), (std::set<std::string>{"GetGold1", "GetGold2", "NoAttack"}));
    deeds.LoadAchievemenet();
    Pass(0.5);
    EXPECT_TRUE(Medals().contains("GhostKillCount2")) << "what was reached while signed out is made up for";
}

TEST_F(Achievements, AreToldAgainForAnotherAccount) {
    SignIn();
    AchieveManager& deeds = Make();
    deeds.AchieveCountAdd(Achieve::GetGold, 2000);
    EXPECT_EQ(Medals(), std::set<std::string>{"GetGold1"});
    TemporaryFolder other;
    Platform::UseEmbedded(other.path, "");
    SignIn();
    deeds.AchieveCountAdd(Achieve::GetGold, 18000);
    EXPECT_EQ(Medals(), (std::set<std::string>{"GetGold1", "GetGold2"}));
}

TEST_F(Achievements, ComeBackFromTheGamesServiceOnANewDevice) {
    SignIn();
    for (const char* medal : {"MoveTileCount4", "PlayTime3", "FastClear2", "NoAlterAbyss"}) Platform::games->ReportAchievement(medal, 100).Forget();
    Platform::games->ReportAchievement("SwampCount5", 99.9).Forget();
    Pass(0.3);
    AchieveManager& deeds = Make();
    Pass(0.5);
    const struct { Achieve what; int count, tier; } cases[] = {
        {Achieve::MoveTileCount, 60000, 4}, {Achieve::FastClear, 1200, 2}, {Achieve::NoAlterAbyss, 1, 6}, {Achieve::PlayTime, 0, 3}, {Achieve::SwampCount, 0, 0}};
    for (auto [what, count, tier] : cases) {
        EXPECT_EQ(deeds.AchieveCount[what], count) << Name(what);
        EXPECT_EQ(deeds.TierOf(what), tier) << Name(what);
    }
    EXPECT_TRUE(Medals().contains("MoveTileCount1")) << "a missing lower one is told, too";
}

TEST_F(Achievements, CountTheTimePlayed) {
    AchieveManager::playTimer = 5000;  // of an older game
    AchieveManager::playTimeHour = -3;
    AchieveManager& deeds = Make();
    EXPECT_EQ(deeds.PlayTime(), 5000);
    deeds.SavePlayTime();
    EXPECT_EQ(deeds.playTimeHour, 1);
    EXPECT_EQ(deeds.playTimer, 1400);
    deeds.playTimer = 3598;
    Pass(10);
    EXPECT_EQ(deeds.PlayTimeHours(), 2);
    deeds.ThisObject().Destroy();
    Pass(0.1);
    EXPECT_EQ(AchieveManager::playTimeHour, 2);
    EXPECT_NEAR(AchieveManager::playTimer, 7, 1) << "of 8 s, the last one may not be over";

    AchieveManager::playTimeHour = AchieveManager::playTimer = 2147483647;
    EXPECT_EQ(Make().PlayTimeHours(), 2147483647);
}

}  // namespace
