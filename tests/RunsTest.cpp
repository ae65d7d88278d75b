#include <cstdio>
#include <cstdlib>

#include "Camp.h"
#include "Robot.h"
#include "meta/AlterManager.h"

// What runs bring, for whoever sets prices: SEED=3 RUNS=20 tests --gtest_also_run_disabled_tests --gtest_filter='Runs.*'
// The robot knows nobody but the monster scholar at first. It talks to all whom it meets, touches at random what they offer,
// and spends his keys on the doors behind which they wait.
TEST(Runs, DISABLED_Measure) {
    auto given = [](const char* name, int otherwise) { return std::getenv(name) ? std::atoi(std::getenv(name)) : otherwise; };
    const auto seed = static_cast<unsigned>(given("SEED", 1));
    BeginBeyondTheGuides();
    Store::SetInt("NPCEscape_MonsterScholar", 1);
    Play play("Bootstrap", Play::Without, seed);
    Robot robot(play);
    robot.isSkilled = robot.isSocial = true;
    robot.random.seed(seed);
    for (int run = 0, runs = given("RUNS", 10); run < runs; ++run) {
        play.Until(&Camp::IsPlaying, 60);
        struct Purse { int had, got = 0, gave = 0; void Count(int has) { (has > had ? got : gave) += std::abs(has - had), had = has; } };
        const json first = play.State();
        Purse gold{first["gold"]}, keys{first["items"]["SilverKey"]};
        std::string room, people;
        int rooms = 0;
        for (int acts = 0; acts < 4000; ++acts) {
            const json state = play.State();
            if (!state.contains("hero")) continue;
            gold.Count(state["gold"]);
            keys.Count(state["items"]["SilverKey"]);
            if (!state["hero"]["alive"] || (rooms > 1 && IsIn(state, "Camp"))) break;
            if (const std::string now = state["room"]["name"].get<std::string>() + state["room"]["index"].dump(); std::exchange(room, now) != now && ++rooms > 1)
                for (auto& thing : state["things"])
                    if (thing.contains("who")) people += " " + thing["who"].get<std::string>() + " " + std::to_string(gold.got);
            robot.isHasty = acts > 1800;       // some bosses are too clever for it
            robot.Act();
        }
        std::printf("rooms %2d  gold +%d -%d  silver keys +%d -%d  relics %zu  met, after so much gold:%s\n", rooms, gold.got, gold.gave, keys.got, keys.gave, AlterManager::owned.List().size(), people.c_str());
        if (!play.State()["hero"]["alive"]) Camp::Return(play, 300);
        if (testing::Test::HasFailure()) return;
    }
}
