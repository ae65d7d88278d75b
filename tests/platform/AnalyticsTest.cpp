#include "platform/Analytics.h"

#include <fstream>

#include "Camp.h"
#include "TemporaryFolder.h"
#include "dungeon/MapBossStage.h"
#include "engine/platform/Platform.h"
#include "platform/ProgressionFunnel.h"
#include "platform/ProgressionJourney.h"

namespace {

class AnalyticsTest : public testing::Test {
protected:
    AnalyticsTest() {
        Platform::UseEmbedded(folder.path, "");
        DateTime::SetUtcNow(DateTime(2025, 3, 1, 12, 0));
    }
    ~AnalyticsTest() override { Platform::Close(); }

    // What has arrived since it was asked last: "EnemyKilled", or "died Slime" when it comes from the funnel.
    std::vector<std::string> Events() {
        std::ifstream file(folder.path + "/analytics.jsonl");
        std::vector<std::string> events;
        std::string line;
        for (std::size_t i = 0; std::getline(file, line); ++i) {
            if (i < seen) continue;
            ++seen;
            last = nlohmann::json::parse(line);
            const std::string detail = last.value("action_detail", "");
            const std::string name = last[last["event"] == "ProgressionFunnel" ? "funnel_action" : "event"];
            events.push_back(name + (detail.empty() ? "" : " ") + detail);
        }
        return events;
    }

    TemporaryFolder folder;
    nlohmann::json last;
    std::size_t seen = 0;
};

std::vector<std::string> Actions(ProgressionJourney& journey) {
    std::vector<std::string> actions;
    for (; !journey.pending.empty(); journey.pending.pop_front()) actions.push_back(std::get<std::string>(journey.pending.front().parameters[5].second));
    return actions;
}

using Texts = std::vector<std::string>;

}  // namespace

TEST_F(AnalyticsTest, ARunLeavesItsStory) {
    Camp camp;
    camp.play.Wait(1);
    EXPECT_EQ(Events(), (Texts{"launch_started", "reached", "reached", "ready", "reached"}));
    EXPECT_EQ(last["step_label"], "dungeon/1/MapLobby/step_00");

    EXPECT_EQ(Script::Do("enter Crossing"), "ok");
    camp.play.Wait(2);
    EXPECT_EQ(Events(), (Texts{"StageProgressReached", "map_transition_requested", "run_started", "reached"}));
    EXPECT_EQ(last["run_state"], "active");

    services.Analytics->OnApplicationPause(true);
    EXPECT_EQ(Events(), Texts{"backgrounded"}) << "at once: this may be the end";
    DateTime::SetUtcNow(DateTime::UtcNow() + 90);
    services.Analytics->OnApplicationPause(false);
    camp.play.Wait(1);
    EXPECT_EQ(Events(), Texts{"foregrounded"});
    EXPECT_EQ(last["inactivity_seconds"], 90);

    Platform::isOnline = false;
    EXPECT_EQ(Script::Do("fell"), "ok");
    camp.play.Wait(2);
    services.Analytics->HeroSummoned("Gold", "Archer", true);
    const Texts offline = Events();
    ASSERT_EQ(offline.size(), 2u) << "without a network the others are lost";
    EXPECT_TRUE(offline[0].starts_with("first_enemy_defeated ") && offline[1] == "HeroSummoned");
    Platform::isOnline = true;

    services.Game->GameGiveUp();
    Camp::Return(camp.play);
    camp.play.Wait(1);
    Texts end = Events();
    std::erase(end, "heartbeat"), std::erase(end, "EngagementTimeTracked");
    EXPECT_EQ(end, (Texts{"PlayerDied", "died GiveUp", "run_result", "result_shown retry=1;checkpoint=0", "result_ready", "GameAbandoned",
                          "result_camp_requested", "scene_requested", "run_ended", "reached"}));
    EXPECT_EQ(last["run_outcome"], "give_up");
}

TEST_F(AnalyticsTest, WhereThePlayerLeftHasACode) {
    Camp camp;
    EXPECT_EQ(Script::Do("enter BossMap/BossMap_Prince"), "ok");
    camp.play.Wait(1);
    Map& room = Camp::Room();
    room.ThisObject().name = "Cellar";
    struct Case {
        MapType kind;
        int stage, floor;
        const char *code, *name, *hall = "";
    };
    for (const Case& test : {Case{MapType::MapStage, 4, 3, "P-G1-03-X", "Cellar"}, {MapType::MapSpecial, 0, 12, "T-DU-12-T", "Cellar"},
                             {MapType::MapStage, 13, 1, "A-A2-01-X", "Cellar"}, {MapType::MapShortcut, 3, 2, "-02-X", "Cellar"},
                             {MapType::MapIntersection, 2, 0, "PDU-11-X", "Intersection"}, {MapType::MapBoss, 8, 9, "P-PA-10-X", "Prince", "Prince_Hall"},
                             {MapType::MapBoss, 13, 4, "A-A1-20-X", "Prince", "Prince_Hall"},
                             {MapType::MapBoss, 5, 9, "P-G1-10-X", "DarkKnightGeneral", "BossMapName_DarkKnightGeneral"},
                             {MapType::MapBoss, 0, 9, "T-DU-10-X", "DarkKnightGeneral", "DarkKnightGeneral_Hall"},
                             {MapType::MapBoss, 0, 5, "T-DU-05-X", "EnemyBox", "EnemyBox_Hall"},
                             {MapType::MapBoss, 1, 9, "P-DU-10-X", "GhostKing", "GhostKing_Hall"}}) {
        room.mapType = test.kind, room.floor = test.floor;
        services.Grid->selectedStage = test.stage;
        Ref(&room).As<MapBossStage>()->bossMapName = test.hall;
        services.Analytics->GameExit(&room);
        Events();
        EXPECT_EQ(last["Stage"], test.code);
        EXPECT_EQ(last["StageName"], test.name);
    }
    room.mapType = MapType::MapTutorial;
    services.Analytics->GameExit(&room);
    EXPECT_EQ(Events(), Texts());
}

TEST_F(AnalyticsTest, TheFunnelTakesItsTime) {
    Clock::DriveByHand();
    for (int i = 0; i < 300; ++i) ProgressionFunnel::RecordCurrent("step", std::string(150, 'x'));
    Object::Make("Reports").Add<Analytics>();
    Engine::Frame(0.1);
    EXPECT_EQ(Events(), Texts()) << "its service isn't ready";
    ProgressionFunnel::AnalyticsReady = true;
    for (std::size_t count : {16u, 16u}) {
        Engine::Frame(0.8);
        EXPECT_EQ(Events().size(), 0u);
        Engine::Frame(0.3);
        EXPECT_EQ(Events().size(), count);
    }
    EXPECT_EQ(last["event_sequence"], 301 - 256 + 32) << "the oldest were dropped";
    EXPECT_EQ(last["action_detail"], std::string(100, 'x'));
    EXPECT_FALSE(last.contains("previous_step_index"));

    auto service = std::exchange(Platform::analytics, nullptr);
    Engine::Frame(1.1);
    Platform::analytics = service;
    Engine::Frame(29);
    EXPECT_EQ(Events().size(), 0u) << "it waits after a failure";
    Engine::Frame(1.5);
    EXPECT_EQ(Events().size(), 16u);
    Clock::DriveByHand(false);
}

TEST(ProgressionJourney, KnowsItsRunAfterARestart) {
    auto enter = [](ProgressionJourney& journey, bool isCheckpoint, const std::string& token, const std::string& mode = "dungeon") {
        journey.EnterStage("room", 3, mode, true, false, isCheckpoint, token);
    };
    ProgressionJourney first("", false);
    EXPECT_EQ(first.State.CohortKind, "new_or_reset");
    first.State.CohortVersion = "1";
    enter(first, false, "");
    EXPECT_TRUE(first.StageMilestone("boss", "") && !first.StageMilestone("boss", ""));
    enter(first, false, "");
    EXPECT_TRUE(first.StageMilestone("boss", ""));
    first.SaveCheckpoint("today/9/3");
    first.Lifecycle(true), first.Lifecycle(true);
    first.Record("stage", "room", 3, "heartbeat");
    EXPECT_EQ(Actions(first), (Texts{"launch_started", "run_started", "reached", "boss", "reached", "boss", "backgrounded"}));

    struct Case {
        bool isCheckpoint;
        const char *token, *mode;
        Texts actions;
    };
    for (const Case& test : {Case{true, "today/9/3", "dungeon", {"run_resumed", "reached"}},
                             {true, "today/9/4", "dungeon", {"run_ended", "run_started_checkpoint", "reached"}},
                             {true, "today/9/3", "arcade_X", {"run_ended", "run_started_checkpoint", "reached"}},
                             {false, "", "dungeon", {"run_ended", "run_started", "reached"}}}) {
        ProgressionJourney next(first.Text(), true);
        EXPECT_EQ(next.State.LaunchNumber, 2);
        EXPECT_EQ(next.State.RunState, "suspended");
        EXPECT_EQ(Actions(next), (Texts{"app_returned", "launch_started"}));
        enter(next, test.isCheckpoint, test.token, test.mode);
        EXPECT_EQ(Actions(next), test.actions);
        next.Result("death"), next.Result("death"), next.ResumeMemoryCheckpoint(), next.SceneExit(false), next.SceneExit(true);
        EXPECT_EQ(Actions(next), (Texts{"run_result", "checkpoint_resumed", "run_ended"}));
        EXPECT_EQ(next.State.RunOutcome, "scene_exit");
    }

    const std::string sound = first.Text();
    EXPECT_TRUE(sound.starts_with(R"({"Schema":2,"CohortDate":")"));
    for (auto [from, to] : {std::pair{"\"Schema\":2", "\"Schema\":1"}, {"\"active\"", "\"asleep\""}, {"\"CohortDate\":\"", "\"CohortDate\":\"x"},
                            {"\"RunNumber\":1", "\"RunNumber\":[]"},
                            {"\"LastUtcMs\":1", "\"LastUtcMs\":1e300,\"X\":1"}, {"\"LaunchNumber\":1", "\"LaunchNumber\":9223372036854775807"}, {"{", "{{"}}) {
        std::string damaged = sound;
        damaged.replace(damaged.find(from), std::strlen(from), to);
        EXPECT_EQ(ProgressionJourney(damaged, true).State.CohortKind, "recovered_state") << damaged;
    }
}
