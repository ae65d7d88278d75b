#include "Camp.h"
#include "TemporaryFolder.h"
#include "data/ItemTypes.h"
#include "dungeon/Door.h"
#include "dungeon/GridManager.h"
#include "engine/platform/Platform.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "save/UserDataManager.h"
#include "tutorial/Guides.h"
#include "ui/BottomMenu.h"
#include "ui/TouchGuide.h"
#include "ui/UIManager.h"

using nlohmann::json;

// A new player's first steps.
namespace {

class Sleeper {
    struct Chosen {
        explicit Chosen(const char* hero) {
            Guides::areOn = true;
            Store::SetInt("Tutorial", 1);
            Store::SetText("SelectedPlayerType", hero);
            Store::SetText("Inventory", "SilverKey_9");
        }
        ~Chosen() { Guides::areOn = false; }
    } chosen;

public:
    explicit Sleeper(const char* hero = "SwordMan") : chosen(hero) {
        play.Until([] { return Scenes::Current().name == "2.Tutorial"; });
    }

    json Guide() const { return play.State().value("guide", json{{"step", 0}, {"text", ""}, {"waits", ""}}); }
    int Step() const { return Guide()["step"]; }
    static bool IsHome() { return Scenes::Current().name == "Game"; }
    static int SilverKeys() { return services.Inventory->GetItemCount(InventoryItemType::SilverKey); }

    // Reads on, steps up, and folds the menu when he is asked to.
    template <class Condition>
    bool FollowUntil(const Condition& isDone, double seconds = 90) {
        for (const double end = Clock::time + seconds; !isDone() && Clock::time < end;) {
            const json guide = Guide();
            if (guide["waits"] == "press") play.Touch(270, 300);
            else if (guide["waits"] == "hero" && guide["step"] == 5) play.Press("Fold");
            else if (guide["waits"] == "hero") play.Key("Up");
            play.Wait(0.2);
        }
        return isDone();
    }

    Play play{"Bootstrap"};
};

TEST(Corridor, CanBeLedByKeysAlone) {
    Sleeper player;
    bool wasAsked = false;
    for (const double end = Clock::time + 90; !player.IsHome() && Clock::time < end;) {
        const json guide = player.Guide();
        if (guide["waits"] == "hero" && guide["step"] == 5 && !std::exchange(wasAsked, true)) {
            player.play.Key("Escape").Wait(0.5).Key("Left").Key("Return").Wait(0.5);  // he doesn't want to skip it
            EXPECT_EQ(player.Step(), 5) << "what answers a question folds no menu";
        }
        player.play.Key(guide["waits"] == "press" ? "Return" : "Up").Wait(0.2);
    }
    EXPECT_TRUE(wasAsked && player.IsHome());
}

TEST(Corridor, LeadsFromSleepToTheCamp) {
    Sleeper player;
    const double start = Clock::time;
    player.play.Key("Up").Wait(0.3);
    EXPECT_EQ(player.play.State()["hero"]["y"], 1) << "he sleeps";
    EXPECT_EQ(player.SilverKeys(), 1) << "whatever he had before";

    ASSERT_TRUE(player.FollowUntil([&] { return player.Step() == 2; }));
    player.play.Key("Left").Key("Down").Wait(0.3);
    EXPECT_EQ(player.Step(), 2);
    ASSERT_TRUE(player.FollowUntil([&] { return player.Step() == 20; })) << player.play.State();
    const auto& door = *services.Grid->curMap->DoorList.at(0);
    EXPECT_TRUE(services.Grid->curMap->enemyList.empty() && !door.isUnLock) << "the key is for it";
    ASSERT_TRUE(player.FollowUntil([&] { return player.Step() == 30; }));
    EXPECT_EQ(player.SilverKeys(), 2);
    ASSERT_TRUE(player.FollowUntil(&Sleeper::IsHome)) << player.play.State();
    EXPECT_EQ(player.SilverKeys(), 1);
    EXPECT_EQ(Store::GetInt("Tutorial"), 2);
    EXPECT_LT(Clock::time - start, 40);
    EXPECT_TRUE(services.Transitions->screenTransitionBlackImage->takesTouches) << "nothing can be touched in the dark";
}

TEST(Corridor, TheHandPointsAtItsControlFromTheFirstPictureOn) {
    Sleeper player;
    TouchGuide& guide = services.Ui->Get<TouchGuide>();
    guide.Ask(TouchGuide::Touch::Step);
    const Object& arrow = services.Ui->Get<BottomMenu>().pad->GetSwipeButton("SwipeButton_Up")->ThisObject();
    EXPECT_EQ(guide.accent->ThisObject().Position(), RectTransform::Of(arrow)->WorldRect().Centre());
    EXPECT_FALSE(guide.swipe->IsActive());
}

// Whatever he does at a step, the next one comes, and nobody dies here.
TEST(Corridor, LocksNobody) {
    struct Manner { const char *name, *hero; void (*act)(Play& play); };
    const Manner manners[] = {
        {"hasty", "Archer", [](Play& play) {
             for (const char* key : {"Up", "Return", "Up", "Escape", "Escape", "Up"}) play.Key(key).Wait(0.1);
             if (play.Shows("Cancel")) play.Press("Cancel");  // he doesn't want to leave
         }},
        {"shoots from afar", "Magician", [](Play& play) { play.Hold("Up", 1.5); }},
        {"lets the ghoul strike him", "SwordMan", [](Play& play) { if (play.State()["hero"]["y"] == 6) play.Wait(60); }}};
    for (auto& [name, hero, act] : manners) {
        SCOPED_TRACE(name);
        Store::Close(), Engine::ResetStatics();
        Sleeper player(hero);
        std::set<std::pair<int, int>> seen;
        EXPECT_TRUE(player.FollowUntil([&] {
            const json state = player.play.State();
            if (state.contains("guide") && seen.emplace(state["guide"]["step"], state["hero"]["y"]).second) act(player.play);
            return Sleeper::IsHome();
        }, 300)) << player.play.State();
        EXPECT_GE(seen.size(), 10u);
    }
}

TEST(Corridor, IsSkippedAtAnyMoment) {
    for (const double moment : {0.0, 2.0, 12.0, 17.0}) {
        SCOPED_TRACE(moment);
        Store::Close(), Engine::ResetStatics();
        Sleeper player;
        const double start = Clock::time;
        player.FollowUntil([&] { return Clock::time - start >= moment && player.play.Shows("Skip"); });
        player.play.Press("Skip").Wait(0.1).Press("Confirm").Until([&] { return player.IsHome() && player.play.State()["playing"]; }, 5);
        EXPECT_EQ(player.SilverKeys(), 3);
        EXPECT_TRUE(!services.Tutorial3 && Store::GetInt("TutorialDie") == 2);
    }
}

TEST(Corridor, ATouchOfSkipDoesNotReadOn) {
    Sleeper player;
    ASSERT_TRUE(player.FollowUntil([&] { return player.Guide()["waits"] == "press"; }));
    player.play.Press("Skip").Wait(0.1);
    EXPECT_TRUE(player.play.Shows("Confirm")) << player.play.State();
}

// Who has played elsewhere goes on with that, or begins anew.
TEST(Corridor, FindsAGameInTheCloud) {
    TemporaryFolder folder;
    auto takeUp = [&](const std::string& device) { Platform::UseEmbedded(folder.path + device, "", folder.path + "/cloud"); };
    auto signIn = [](Play& play) { EXPECT_EQ(Script::Do("player Anna"), "ok"), play.Wait(1); };
    takeUp("/old");
    {
        Camp elsewhere;
        signIn(elsewhere.play);
        services.Progression->AddGold(77);
        services.UserData->Save();
        elsewhere.play.Wait(1);
    }
    const int gold = Store::GetInt("Gold");
    for (const std::string answer : {"Cancel", "Escape", "Confirm"}) {
        SCOPED_TRACE(answer);
        const bool goesOn = answer == "Confirm";
        Engine::ResetStatics();
        takeUp("/" + answer);
        Sleeper player;
        signIn(player.play);
        player.play.Until([&] { return player.play.Shows("Confirm"); });
        if (goesOn) {                          // at the second try
            Script::Do("delay Read");
            player.play.Press("Confirm").Wait(1);
            EXPECT_TRUE(player.play.State()["buttons"].empty()) << player.play.State()["buttons"];
            player.play.Wait(20).Press("Confirm").Wait(0.5);  // he has read why
            Script::Do("free Read");
        }
        (answer == "Escape" ? player.play.Key(answer) : player.play.Press(answer)).Wait(0.1);
        if (goesOn) {
            player.play.Until(&Sleeper::IsHome).Wait(1);
            EXPECT_EQ(Store::GetInt("Gold"), gold);
        } else {
            player.play.Press("Cancel");       // nor does he skip the guide
            EXPECT_TRUE(player.FollowUntil([&] { return player.Step() == 3; }));
        }
    }
    Platform::Close();
}

}  // namespace
