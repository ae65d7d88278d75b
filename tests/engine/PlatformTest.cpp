#include "engine/platform/Platform.h"

#include <gtest/gtest.h>

#include <cstring>
#include <fstream>
#include <nlohmann/json.hpp>
#include <sstream>

#include "Logged.h"
#include "TemporaryFolder.h"
#include "engine/Device.h"
#include "engine/platform/Nodes.h"

namespace {

using nlohmann::json;

class PlatformTest : public testing::Test {
protected:
    PlatformTest() { Open(); }
    ~PlatformTest() override { Platform::Close(); }
    void Open() const { Platform::UseEmbedded(folder, ""); }

    template <class T>
    static T Get(Task<T> task) {
        Tasks::Finish(task);
        return task.Result();
    }

    TemporaryFolder temporary;
    const std::string folder = temporary.path;
};

TEST_F(PlatformTest, TransactionRunsAgainUntilNobodyCameBetween) {
    auto addOne = [](json& node) {
        node["revision"] = node.is_null() ? 1 : node["revision"].get<int>() + 1;
        node["updatedAt"] = CloudService::ServerTime();
    };
    DateTime::SetUtcNow(DateTime(2025, 1, 1));
    Get(Platform::cloud->SignIn("1"));
    TaskSource<> answers = Replies::Hold(NAME_OF(CloudService, Transaction));
    auto first = Platform::cloud->Transaction("users/1", addOne), second = Platform::cloud->Transaction("users/1", addOne);
    Tasks::RunContinuations();
    EXPECT_EQ(Get(Platform::cloud->Read("users/1")), "null");
    answers.Complete();
    EXPECT_EQ(json::parse(Get(first))["revision"], 1);
    EXPECT_EQ(json::parse(Get(second))["revision"], 2);

    Open();
    Get(Platform::cloud->SignIn("1"));
    json node = json::parse(Get(Platform::cloud->Read("users/1")));
    EXPECT_EQ(node["revision"], 2);
    EXPECT_EQ(node["updatedAt"].get<std::int64_t>() / 1000, 1'735'689'600);
}

TEST_F(PlatformTest, TwoDevicesShareACloudAndEachUserReachesHisOwn) {
    auto addOne = [](json& node) { node = node.is_null() ? 1 : node.get<int>() + 1; };
    auto games = Platform::games;
    auto first = Platform::cloud;
    Get(games->SignIn());
    const std::string player = games->PlayerId(), record = "users/" + player + "/revision";
    EXPECT_THROW(Get(first->Read(record)), Error) << "signed out";
    Get(first->SignIn(player));
    Platform::UseEmbedded(folder + "/second", "", folder);
    Get(Platform::games->SignIn());
    EXPECT_EQ(Platform::games->PlayerId(), player);
    Get(Platform::cloud->SignIn(player));
    Replies::Lose(NAME_OF(CloudService, Transaction));
    auto unheard = first->Transaction(record, addOne);
    for (int i = 0; i < 5; ++i) Tasks::RunContinuations();
    EXPECT_FALSE(unheard.IsCompleted());
    EXPECT_EQ(Get(Platform::cloud->Read(record)), "1") << "it was done all the same";
    Replies::Free(NAME_OF(CloudService, Transaction));
    EXPECT_EQ(Get(Platform::cloud->Transaction(record, addOne)), "2");
    EXPECT_EQ(Get(first->Transaction(record, addOne)), "3");

    Get(Platform::cloud->SignIn("another"));
    for (const std::string& path : {record, std::string("users"), std::string("coupon"), std::string()}) {
        EXPECT_THROW(Get(Platform::cloud->Read(path)), Error) << path;
        EXPECT_THROW(Get(Platform::cloud->Transaction(path, addOne)), Error) << path;
    }
    EXPECT_EQ(Get(Platform::cloud->Read("coupon/GIFT24")), "null");
}

TEST_F(PlatformTest, ADamagedCloudComesBackAndOneThatCannotBeOpenedIsNone) {
    auto player = [] { return Get(Platform::games->SignIn()), Platform::games->PlayerId(); };
    const std::string known = player(), file = folder + "/services.db";
    Open();  // leaves a copy with him
    Platform::Close();
    for (const char* damage : {"no database", ""}) {
        std::filesystem::remove(file + "-wal");
        std::ofstream(file) << damage;
        if (!*damage) std::filesystem::remove(file);
        Open();
        EXPECT_EQ(player(), known) << damage;
        Platform::Close();
    }
    std::filesystem::remove(file);
    std::filesystem::create_directory(file);
    Open();
    EXPECT_FALSE(Platform::cloud || Platform::games);
    EXPECT_TRUE(Platform::time && Platform::isOnline);
}

TEST_F(PlatformTest, NobodyIsSignedInWhoseIdCantBeKept) {
    GamesService& games = *Platform::games;
    Get(games.SignIn());
    Database disk(folder + "/services.db", Database::Access::Shared);
    disk.Run("CREATE TRIGGER full BEFORE INSERT ON nodes BEGIN SELECT RAISE(ABORT, 'disk is full'); END");
    GamesService::localPlayer = "Anna";
    EXPECT_THROW(Get(games.SignIn()), Error);
    EXPECT_FALSE(games.IsSignedIn());
    EXPECT_EQ(games.PlayerId() + games.PlayerName(), "");
    disk.Run("DROP TRIGGER full");
    Get(games.SignIn());
    EXPECT_EQ(games.PlayerId().size(), 32u);
    GamesService::localPlayer = GamesService::anyone;
}

TEST_F(PlatformTest, CloudKeepsTreesAndReadsARangeOfThem) {
    auto write = [](const char* path, json value) {
        return Get(Platform::cloud->Transaction(path, [=](json& node) { node = value; }));
    };
    write("a", {{"data", "x/y"}, {"backups", {{"r1", 1}, {"r2", {true, nullptr}}}}, {"updatedAt", 5}, {"0", 1.5}});
    write("a/backups/r1", nullptr);
    write("a0", 7);
    write("a/updatedAt/now", 6);
    EXPECT_EQ(Get(Platform::cloud->Read("a")), R"({"0":1.5,"backups":{"r2":[true,null]},"data":"x/y","updatedAt":{"now":6}})");
    EXPECT_EQ(Get(Platform::cloud->Read("a", "data", "updatedAt")), R"({"data":"x/y","updatedAt":{"now":6}})");
    write("a", json::object());
    EXPECT_EQ(Get(Platform::cloud->Read("a")), "null");
    EXPECT_EQ(Get(Platform::cloud->Read("a0")), "7");
}

TEST_F(PlatformTest, CloudSurvivesARecordThatIsNestedWithoutEnd) {
    const std::string endless = std::string(100'000, '[') + std::string(100'000, ']');
    Database(folder + "/services.db", Database::Access::Shared).Run("INSERT INTO nodes VALUES (?, ?)", "cloud/a/data", endless);
    Open();
    EXPECT_LT(Get(Platform::cloud->Read("a")).size(), 300);
}

TEST_F(PlatformTest, TestsDecideHowAServiceAnswers) {
    GamesService& games = *Platform::games;
    TaskSource<> signIn = Replies::Hold(NAME_OF(GamesService, SignInSilently));
    auto attempt = games.SignInSilently();
    for (int i = 0; i < 3; ++i) Tasks::RunContinuations();
    EXPECT_FALSE(attempt.IsCompleted());
    signIn.Fail(Error("no network"));
    Tasks::RunContinuations();
    EXPECT_EQ(attempt.FailureText(), "no network");
    EXPECT_THROW(Get(games.SignInSilently()), Error);
    EXPECT_EQ(games.PlayerId(), "");
    Replies::Free(NAME_OF(GamesService, SignInSilently));
    EXPECT_EQ(Get(games.SignInSilently()), SignInStatus::Success);
    EXPECT_EQ(games.PlayerId().size(), 32u);
}

TEST_F(PlatformTest, GamesServiceKeepsTheBest) {
    EXPECT_TRUE(Get(Platform::games->ReportAchievement("slayer", 60)));
    EXPECT_TRUE(Get(Platform::games->ReportAchievement("slayer", 20)));
    for (int score = 754'321; score <= 754'345; ++score)
        for (auto [board, leads] : {std::pair{"points", Leads::Highest}, {"time", Leads::Lowest}}) EXPECT_TRUE(Get(Platform::games->ReportScore(board, score, leads)));
    Open();
    EXPECT_EQ(Get(Platform::games->LoadAchievements()).at(0).percent, 60);
    Nodes(folder + "/services.db").Write("games/scores/forged", json::array({{7, "<script>&"}}));
    for (auto [board, leads, first, count] : {std::tuple{"points", Leads::Highest, "<li>754345 <", 20}, {"time", Leads::Lowest, "<li>0:12:34.32 <", 20},
                                              {"new", Leads::Highest, "<li>&ndash;", 1}, {"forged", Leads::Highest, "<li>7 <small>&lt;script&gt;&amp;</small>", 1}}) {
        Platform::games->ShowLeaderboard(board, leads);
        EXPECT_EQ(Device::openedLink, "file://" + folder + "/leaderboard.html");
        std::stringstream page;
        page << std::ifstream(folder + "/leaderboard.html").rdbuf();
        const std::size_t start = page.str().find("<li>");
        EXPECT_EQ(page.str().substr(start, std::strlen(first)), first);
        EXPECT_EQ(std::ranges::count(page.str().substr(start), '\n'), count);
    }
    Nodes(folder + "/services.db").Write("games/scores/damaged", json::array({json::array()}));
    EXPECT_ANY_THROW(Platform::games->ShowLeaderboard("damaged", Leads::Highest));
}

TEST_F(PlatformTest, EventsThatCantBeKeptAreSpokenOfOnce) {
    const std::string path = folder + "/analytics.jsonl";
    auto tellsOfIt = [&] {
        AnalyticsEvent("Step").Send();
        return Logged().find("can't write " + path) != std::string::npos;
    };
    std::filesystem::create_directory(path);
    EXPECT_TRUE(tellsOfIt());
    EXPECT_FALSE(tellsOfIt());
    std::filesystem::remove(path);
    EXPECT_FALSE(tellsOfIt());
    EXPECT_GT(std::filesystem::file_size(path), 10u) << "there is room again";
}

TEST_F(PlatformTest, ConfigurationCountsOnceActivated) {
    auto isOn = [] { return Platform::configuration->GetBool("machine"); };
    Get(Platform::cloud->Transaction("configuration", [](json& node) { node = {{"machine", false}}; }));
    Get(Platform::configuration->SetDefaults({{"machine", true}}));
    Get(Platform::configuration->Fetch(0));
    EXPECT_TRUE(isOn());
    Get(Platform::configuration->Activate());
    EXPECT_FALSE(isOn());
    Open();
    Get(Platform::configuration->SetDefaults({{"machine", true}}));
    EXPECT_FALSE(isOn());
}

TEST_F(PlatformTest, NotificationsComeWhenTheyAreDue) {
    DateTime::SetUtcNow(DateTime(2025, 1, 1));
    for (int hour : {1, 2, 3}) Platform::notifications->Schedule({.id = hour % 2, .title = "Gold", .time = DateTime::Now() + hour * 3600});
    EXPECT_EQ(Platform::notifications->Scheduled().size(), 2u);
    DateTime::SetUtcNow(DateTime(2025, 1, 1, 2, 30));
    Tasks::RunContinuations();
    ASSERT_EQ(Platform::notifications->Scheduled().size(), 1u);
    Platform::notifications->Cancel(1);
    EXPECT_TRUE(Platform::notifications->Scheduled().empty());
}

TEST_F(PlatformTest, TimeIsToTheSecond) {
    DateTime::SetUtcNow(DateTime(2025, 1, 1, 0, 0, 0.75));
    EXPECT_EQ(Get(Platform::time->Ask()), DateTime(2025, 1, 1));
    EXPECT_EQ(ParseHttpDate("Sun, 06 Nov 1994 08:49:37 GMT"), DateTime(1994, 11, 6, 8, 49, 37));
    EXPECT_THROW(ParseHttpDate(""), FormatError);
    EXPECT_THROW(ParseHttpDate("Sun Nov  6 08:49:37 1994"), FormatError);
    for (const char* address : {"http://localhost/", "https://localhost:1/", "file:///etc/hostname"})
        EXPECT_THROW(Get(TimeService::Online(address)->Ask()), Error) << address;
}

}  // namespace
