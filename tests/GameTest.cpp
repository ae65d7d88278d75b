#include <random>

#include "Camp.h"
#include "Robot.h"
#include "TemporaryFolder.h"
#include "enemies/Enemy.h"
#include "engine/Database.h"
#include "engine/Object.h"
#include "engine/Saved.h"

// Whole runs.

TEST(Game, LeadsFromTheCampToABossAndBack) {
    TemporaryFolder folder;
    Store::Open(folder.path);
    BeginBeyondTheGuides();
    int gold = 0;
    {
        Play play("Bootstrap");
        play.Until([&] { return play.State().value("playing", false); });
        EXPECT_TRUE(IsIn(play.State(), "Camp"));
        Robot robot(play);
        EXPECT_TRUE(robot.ActUntil([](const json& state) { return IsIn(state, "BossMap"); }, 4000)) << play.State();
        Camp::Return(play, 300);  // he stands there and is struck down
        gold = play.State()["gold"];
        EXPECT_GT(gold, 2500);
        EXPECT_EQ(play.State()["hero"]["hp"], play.State()["hero"]["maxHp"]);
    }
    Store::Close();
    {
        Database database(folder.path + "/store.db");
        for (Statement stored(database, "SELECT key FROM entries"); stored.Step();)
            EXPECT_TRUE(AnySaved::Find(stored.Text(0))) << stored.Text(0) << " would miss in a cloud save";
    }
    Engine::ResetStatics();
    Store::Open(folder.path);
    {
        Play play("Bootstrap");
        play.Until([&] { return play.State().value("playing", false); });
        EXPECT_EQ(play.State()["gold"], gold) << "it is kept";
    }
    Store::Close();
}

// The door of the boss's hall opens for who wins there, and leads on.
TEST(Game, GoesOnBehindTheBoss) {
    BeginBeyondTheGuides();
    Play play("Bootstrap");
    play.Until([&] { return play.State().value("playing", false); });
    Robot robot(play);
    auto winUntil = [&](std::initializer_list<const char*> rooms) {
        return robot.ActUntil([&](const json& state) {
            for (auto& monster : Objects::All<Enemy>())
                if (monster->ThisObject().IsActive() && state.value("playing", false)) monster->FinishOff();
            return std::ranges::any_of(rooms, [&](const char* room) { return IsIn(state, room); });
        }, 2000);
    };
    EXPECT_TRUE(winUntil({"BossMap"})) << play.State();
    EXPECT_TRUE(winUntil({"Crossroads", "Camp"})) << play.State();
}

// Whatever fingers and keys do, the game goes on: nothing fails, the hero can always act again, and rooms that were left
// leave nothing behind.
TEST(Game, StandsRandomInput) {
    const char* keys[] = {"Up", "Down", "Left", "Right", "W", "A", "S", "D", "Space", "Return", "Escape"};
    for (std::uint64_t seed : {1, 2, 3}) {
        SCOPED_TRACE(seed);
        BeginBeyondTheGuides();
        Play play("Bootstrap", Play::Without, seed);
        play.Until([&] { return play.State().value("playing", false); });
        Robot robot(play);
        std::mt19937_64 random(seed);
        auto upTo = [&](int count) { return static_cast<int>(random() % static_cast<std::uint64_t>(count)); };
        int most = 0;
        for (int i = 0; i < 3400; ++i) {
            switch (upTo(6)) {
            case 0: case 1: case 2: play.Key(keys[upTo(std::size(keys))]); break;
            case 3: play.Hold(keys[upTo(std::size(keys))], upTo(20) * 0.1); break;
            case 4: play.Touch(upTo(540), upTo(960)); break;
            default: play.Drag(upTo(540), upTo(960), upTo(540), upTo(960), upTo(5) * 0.05);
            }
            if (upTo(3) == 0) play.Wait(upTo(10) * 0.05);
            if (upTo(3) == 0) robot.Act();  // so that it gets somewhere
            most = std::max(most, Objects::Count());
        }
        for (int i = 0; i < 9 && !play.State()["panels"].empty(); ++i) play.Key("Escape").Wait(1);  // the last one may have paused the game
        if (!play.State()["hero"]["alive"]) Camp::Return(play);
        play.Until([&] { return play.State().value("playing", false) && !play.State()["hero"]["busy"]; }, 60);
        EXPECT_LT(most, 20000);
        Store::Close();  // a new player for each
    }
}
