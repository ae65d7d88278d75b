#include "tutorial/Guides.h"

#include "Camp.h"
#include "Robot.h"

// First-time players of the game's own scene.
namespace {

class Newcomer {
    struct Turned {
        explicit Turned(int tutorial) { Guides::areOn = true, Store::SetInt("Tutorial", tutorial); }
        ~Turned() { Guides::areOn = false; }
    } turned;

public:
    explicit Newcomer(int tutorial) : turned(tutorial) { Begin(); }

    // As after a start of the program
    void Begin() {
        robot.reset(), play.reset();
        play.emplace("Bootstrap");
        play->Until([&] { return State().value("playing", false); });
        robot.emplace(*play);
        robot->isSocial = true;                // takes a blessing where he finds one
    }

    json State() const { return play->State(); }
    json Guide() const { return State().value("guide", json{{"name", ""}, {"step", 0}, {"text", ""}, {"waits", ""}}); }
    int Step(const char* guide) const { return Guide()["name"] == guide ? Guide()["step"].get<int>() : -1; }
    static int Stage() { return Store::GetInt("Tutorial"); }
    bool IsFighting() const {
        const json state = State();
        return state.value("playing", false) && !state["monsters"].empty();
    }

    // Does what he is told, as soon as he can.
    template <class Condition>
    bool FollowUntil(const Condition& isDone, int most = 400) {
        for (int i = 0; i < most; ++i) {
            if (isDone()) return true;
            const json waits = Guide()["waits"];
            if (waits == "press") play->Touch(270, 300).Wait(0.1);
            else if (waits == "" && Guide()["text"] != "") play->Wait(0.1);
            else robot->Act();
        }
        return isDone();
    }

    std::optional<Play> play;
    std::optional<Robot> robot;
};

TEST(Guides, LeadFromTheCampIntoTheFirstFight) {
    Newcomer player(2);
    const double start = Clock::time;
    player.play->Key("Up").Wait(0.5);
    EXPECT_EQ(player.State()["hero"]["y"], 3) << "he listens first";
    ASSERT_TRUE(player.FollowUntil([&] { return player.Step("Tutorial3") == 7; }));
    ASSERT_TRUE(player.FollowUntil([&] { return player.Step("Tutorial4") == 4; })) << player.State();
    EXPECT_EQ(player.Stage(), 3);
    ASSERT_TRUE(player.FollowUntil([&] { return player.IsFighting(); })) << player.State();
    EXPECT_EQ(player.State()["blessings"].size(), 1);
    EXPECT_EQ(player.Stage(), 4);
    EXPECT_LT(Clock::time - start, 90);
}

// He is too fast, too slow, or away in the middle of a sentence: he gets there all the same.
TEST(Guides, NeverLockWhoDoesOtherwise) {
    struct Manner { const char* name; void (*act)(Newcomer& player); };
    const Manner manners[] = {
        {"hasty", [](Newcomer& player) { for (const char* key : {"Up", "Left", "Up", "Right", "Up", "Return"}) player.play->Key(key); }},
        {"slow", [](Newcomer& player) { player.play->Wait(30); }},
        {"starts again", [](Newcomer& player) { if (player.Guide()["step"].get<int>() % 2 == 0) player.Begin(); }}};
    for (auto& [name, act] : manners) {
        SCOPED_TRACE(name);
        Engine::ResetStatics();
        Newcomer player(2);
        std::set<std::string> seen;
        const bool isThere = player.FollowUntil([&] {
            const json guide = player.Guide();
            if (seen.insert(guide["name"].get<std::string>() + guide["step"].dump()).second) act(player);
            return player.IsFighting();
        }, 3000);
        EXPECT_TRUE(isThere) << player.State();
        EXPECT_GE(seen.size(), 10u);
        EXPECT_GE(player.Stage(), 4);
    }
}

TEST(Guides, TheClosingTalkEndsWithTheCamp) {
    for (bool walksOut : {false, true}) {
        SCOPED_TRACE(walksOut);
        Engine::ResetStatics();
        Store::SetInt("TutorialDie", 2), Store::SetInt("TutorialSkip", 1), Store::SetInt("SelectedStage", 1);
        Newcomer player(4);
        player.play->Until([&] { return player.Step("Tutorial5") == 2; });
        if (walksOut) EXPECT_TRUE(player.robot->ActUntil([](const json& state) { return IsIn(state, "Start"); }, 60));
        EXPECT_TRUE(player.FollowUntil([&] { return player.Stage() == 5; }));
        player.play->Wait(2);
        EXPECT_EQ(player.Guide()["name"], "");
        EXPECT_EQ(IsIn(player.State(), "Start"), walksOut);
    }
}

TEST(Guides, AreNotThereForPrograms) {
    Play play("Bootstrap");
    play.Until([&] { return play.State().value("playing", false); });
    EXPECT_FALSE(services.Tutorial3 || services.Tutorial4 || services.Tutorial5 || services.TutorialDie || services.TutorialClear);
}

}  // namespace
