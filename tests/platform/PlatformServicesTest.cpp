#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "Logged.h"
#include "TemporaryFolder.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/platform/Platform.h"
#include "platform/PlatformSocial.h"
#include "platform/RemoteConfigMgr.h"
#include "platform/ReviewMgr.h"

namespace {

// A games service whose answers and players the test chooses.
class Door : public GamesService {
public:
    bool IsSignedIn() const override { return !player.empty(); }
    std::string PlayerId() const override { return player; }
    std::string PlayerName() const override { return player; }
    Task<SignInStatus> SignInSilently() override { return (silent.emplace_back()).task; }
    Task<SignInStatus> SignIn() override { return (asked.emplace_back()).task; }
    Task<std::string> ServerAccessCode(std::string) override {
        co_await Reply();
        co_return player;
    }
    Task<std::vector<AchievementProgress>> LoadAchievements() override { co_return {}; }
    Task<bool> ReportAchievement(std::string, double) override { co_return false; }
    Task<bool> ReportScore(std::string, std::int64_t, Leads) override { co_return false; }
    void ShowLeaderboard(const std::string&, Leads) override {}

    std::string player;
    std::vector<TaskSource<SignInStatus>> silent, asked;  // each attempt
};

class PlatformServices : public testing::Test {
protected:
    PlatformServices() {
        Clock::DriveByHand();
        Platform::UseEmbedded(folder.path, "");
        Platform::games = door;
    }
    ~PlatformServices() override {
        Platform::Close();
        Clock::DriveByHand(false);
    }
    static void Pass(double seconds) { for (int i = 0; i < static_cast<int>(seconds * 10 + 0.5); ++i) Engine::Frame(0.1); }
    void Ask(bool interactive) {
        PlatformSocial::Authenticate(interactive, [this](bool, const std::string& status) { answers += status + " "; });
    }
    TemporaryFolder folder;
    std::shared_ptr<Door> door = std::make_shared<Door>();
    std::string answers;
};

TEST_F(PlatformServices, ThereIsOneSignInForAllWhoAsk) {
    for (int i = 0; i < 3; ++i) Ask(false);
    Pass(1);
    ASSERT_EQ(door->silent.size(), 1u);
    door->silent[0].Complete(SignInStatus::Canceled);
    Pass(0.5);
    EXPECT_EQ(std::exchange(answers, ""), "Canceled Canceled Canceled ");
    EXPECT_TRUE(door->asked.empty());

    Ask(false);
    Ask(true);  // he may be asked, once the silent way has failed
    Pass(7);
    EXPECT_TRUE(door->asked.empty());
    Pass(2);
    ASSERT_EQ(door->asked.size(), 1u);
    door->silent[1].Complete(SignInStatus::Success);  // too late to matter
    Pass(1);
    EXPECT_EQ(answers, "");
    door->player = "Anna";
    door->asked[0].Fail(Error("a broken answer"));
    Pass(0.5);
    EXPECT_EQ(std::exchange(answers, ""), "Success Success ") << "she is signed in, whatever the answer says";
    Ask(false);
    EXPECT_EQ(std::exchange(answers, ""), "Success ");
    EXPECT_EQ(door->silent.size(), 2u);

    door->player = "";
    Ask(true);
    Pass(8.5);
    EXPECT_EQ(answers, "InternalError ");
    EXPECT_FALSE(PlatformSocial::IsAuthenticationInProgress());
    EXPECT_NE(Logged().find("no answer in time"), std::string::npos);
}

TEST_F(PlatformServices, TheCloudKnowsThePlayerWhoIsSignedIn) {
    Task<> exchange = PlatformSocial::AuthenticateCloudWithPlatform();
    EXPECT_EQ(exchange.FailureText(), "A platform account must be authenticated first.");

    door->player = "Anna";
    TaskSource<> code = Replies::Hold(NAME_OF(GamesService, ServerAccessCode));
    exchange = PlatformSocial::AuthenticateCloudWithPlatform();
    const CancellationToken anna = PlatformSocial::Account();
    Pass(1);
    door->player = "Bert";
    Replies::Free(NAME_OF(GamesService, ServerAccessCode));
    const Task<> second = PlatformSocial::AuthenticateCloudWithPlatform(), joined = PlatformSocial::AuthenticateCloudWithPlatform();
    Pass(0.5);
    EXPECT_TRUE(anna.IsCancelled() && exchange.IsCancelled());
    EXPECT_TRUE(second.IsCompleted() && joined.IsCompleted() && !second.IsFaulted() && PlatformSocial::IsCloudAuthenticated());
    const std::string bert = Platform::cloud->UserId();
    code.Complete();
    Pass(0.5);
    EXPECT_EQ(Platform::cloud->UserId(), bert);

    Platform::cloud->SignIn("somebody else").Forget();  // an answer that came late
    Pass(0.5);
    EXPECT_FALSE(PlatformSocial::IsCloudAuthenticated());
    TaskSource<> never = Replies::Hold(NAME_OF(CloudService, SignIn));
    exchange = PlatformSocial::AuthenticateCloudWithPlatform();
    Pass(21);
    EXPECT_EQ(exchange.FailureText(), "no answer in time");
    Replies::Free(NAME_OF(CloudService, SignIn));
}

TEST_F(PlatformServices, AReviewIsAskedForOnce) {
    int done = 0;
    auto ask = [&] { return ReviewMgr::AskReview([&] { ++done; }); };
    Platform::isOnline = false;
    EXPECT_FALSE(ask());
    Platform::isOnline = true;
    TaskSource<> request = Replies::Hold(NAME_OF(ReviewService, Request)), launch = Replies::Hold(NAME_OF(ReviewService, Launch));
    EXPECT_TRUE(ask());
    EXPECT_FALSE(ask());
    Pass(29);
    request.Complete();
    Pass(60);  // he may take his time
    EXPECT_EQ(done, 0);
    launch.Complete();
    Pass(0.5);
    EXPECT_EQ(done, 1);

    Engine::ResetStatics();  // another start
    Platform::UseEmbedded(folder.path, "");
    request = Replies::Hold(NAME_OF(ReviewService, Request));
    EXPECT_TRUE(ask());
    Pass(31);
    request.Complete();
    Pass(0.5);
    EXPECT_EQ(done, 1);
    EXPECT_FALSE(ask());
    EXPECT_NE(Logged().find("[ReviewMgr] "), std::string::npos);
}

TEST_F(PlatformServices, ARemoteValueCountsFromTheNextStart) {
    auto start = [] {
        Object& object = Object::Make("News from afar");
        RemoteConfigMgr& manager = object.Add<RemoteConfigMgr>();
        Pass(1);
        const bool isOn = manager.arcadeMachinePowerOn;
        const std::string log = manager.logText;
        object.Destroy();
        return std::pair(isOn, log.substr(log.rfind('\n', log.size() - 2) + 1, 11));
    };
    Platform::cloud->Transaction("configuration", [](nlohmann::json& node) { node = {{"Arcade_OnOff", false}}; }).Forget();
    Pass(0.5);
    TaskSource<> answer = Replies::Hold(NAME_OF(ConfigurationService, Fetch));
    answer.Fail(Error("no network"));
    EXPECT_EQ(start(), std::pair(true, std::string("Fetch faile")));
    Replies::Free(NAME_OF(ConfigurationService, Fetch));
    Platform::isOnline = false;
    Log::exceptions.clear();
    EXPECT_EQ(start(), std::pair(true, std::string("Fetch faile")));
    EXPECT_TRUE(Log::exceptions.empty());
    Platform::isOnline = true;
    EXPECT_EQ(start(), std::pair(true, std::string("Remote data")));
    EXPECT_EQ(start(), std::pair(false, std::string("Remote data")));
}

}  // namespace
