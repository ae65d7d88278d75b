#include "flow/Splash.h"

#include "Logged.h"
#include "Play.h"
#include "TemporaryFolder.h"
#include "engine/Content.h"
#include "engine/Store.h"
#include "engine/platform/Platform.h"
#include "flow/GameManager.h"
#include "flow/SplashInitializer.h"
#include "flow/TransitionManager.h"
#include "framework/AutoFrameRate.h"
#include "framework/PelkorBootstrap.h"
#include "meta/Infomation.h"
#include "platform/PlatformSocial.h"
#include "world/SoundManager.h"

namespace {

// The whole way from the start of the program to the first step, also where nothing answers.
TEST(SplashTest, LeadsIntoTheGameWithASessionOfItsOwn) {
    for (bool isOnline : {true, false}) {
        Store::SetInt("Tutorial", 4);
        Platform::isOnline = isOnline;
        const double start = Clock::unscaledTime;
        Play play("Bootstrap");
        auto scene = [] { return Scenes::Current().name; };
        play.Until([&] { return scene() == "0.Splash"; }, 0.2);
        float music = 1;
        for (float shown = 0; scene() == "0.Splash"; play.Wait(0)) {
            EXPECT_GE(Objects::First<Slider>()->Value(), shown);
            shown = Objects::First<Slider>()->Value();
            music = services.Sound->musicAudio->Volume();
        }
        EXPECT_EQ(scene(), "Game");
        EXPECT_EQ(music, 0) << "no tune breaks off";
        play.Until([&] { return play.State()["playing"] == true; });
        EXPECT_LT(Clock::unscaledTime - start, 1.9);
        EXPECT_EQ(PelkorBootstrap::CompatibilityCurrent()->SessionGeneration(), 2);
        EXPECT_EQ(Objects::All<Infomation>().size(), 1u) << "the profile came along";
        EXPECT_EQ(services.Progression->prevSceneName, "0.Splash");
        EXPECT_GT(Objects::First<AutoFrameRate>()->ConfiguredTarget(), 0) << "someone still watches over the frame rate";

        services.Game->LoadScene("0.Splash", false);  // as after a cloud save was installed
        play.Until([&] { return scene() == "0.Splash"; });
        EXPECT_FALSE(PelkorBootstrap::CompatibilityCurrent()->SessionContext());
        play.Until([&] { return scene() == "Game" && play.State()["playing"] == true; }, 3);
        EXPECT_EQ(PelkorBootstrap::CompatibilityCurrent()->SessionGeneration(), 3);
    }
    Platform::isOnline = false;
}

// Nobody is left before a black screen.
TEST(SplashTest, SaysThatASceneCantBegin) {
    Store::SetInt("Tutorial", 4);
    Play play("Bootstrap");
    play.Until([&] { return play.State().value("playing", false); });
    TransitionManager& transitions = *services.Transitions;
    transitions.Start(transitions.HandOver({.scene = "Later"}));
    play.Wait(0.5);
    EXPECT_TRUE(transitions.sceneProblem->IsActive());
    EXPECT_FALSE(transitions.screenTransitionBlack->IsActive());
    PutContent("scenes/Later.xml", "<scene> <object name=\"There\"/> </scene>");
    play.Touch(270, 300).Until([] { return Scenes::Current().name == "Later"; }, 2);
    EXPECT_FALSE(transitions.sceneProblem->IsActive());
}

TEST(SplashTest, SaysThatItsGameCantBegin) {
    Store::SetInt("Tutorial", 4);
    Play play("Bootstrap");
    play.Until([] { return Scenes::Current().name == "0.Splash"; });
    const Task<> end = PelkorBootstrap::CompatibilityCurrent()->ShutdownAsync();  // so there is no session for it
    play.Until([] { return services.Transitions->sceneProblem->IsActive(); }, 3).Wait(0.5);
    EXPECT_FALSE(services.Transitions->screenTransitionBlack->IsActive());
    EXPECT_EQ(Scenes::Current().name, "0.Splash");
}

TEST(SplashTest, LoadsNothingWithoutItsManagers) {
    Object::Make("Splash").Add<Splash>();
    Engine::Frame(0.1);
    EXPECT_NE(Logged().find("TransitionManager=False, SoundManager=False, Infomation=False"), std::string::npos);
}

// The player is asked once, when the silent way has had its time.
TEST(SplashTest, SignsInBehindTheGame) {
    TemporaryFolder folder;
    Platform::UseEmbedded(folder.path, "");
    TaskSource<> silent = Replies::Hold(NAME_OF(GamesService, SignInSilently));
    auto& initializer = Object::Make("Splash").Add<SplashInitializer>();
    auto pass = [](double seconds) { for (; seconds > 0; seconds -= 0.1) Engine::Frame(0.1); };
    pass(7.5);
    EXPECT_FALSE(initializer.socialAuthenticated);
    pass(1);
    EXPECT_TRUE(initializer.socialAuthenticated);
    Replies::Free(NAME_OF(GamesService, SignInSilently));
    Platform::Close();
}

TEST(SplashTest, SignsInAsSoonAsThereIsANetwork) {
    for (double wait : {1.5, 30.0}) {
        TemporaryFolder folder;
        Platform::UseEmbedded(folder.path, "");
        Platform::isOnline = false;
        Store::SetInt("Tutorial", 4);
        Play play("Bootstrap");
        play.Wait(wait);
        EXPECT_FALSE(PlatformSocial::IsAuthenticated());
        Platform::isOnline = true;
        play.Wait(1);
        EXPECT_TRUE(PlatformSocial::IsAuthenticated()) << wait;
    }
    Platform::Close();
}

}  // namespace
