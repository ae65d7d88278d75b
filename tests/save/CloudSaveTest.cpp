#include "save/UserDataManager.h"

#include <fstream>

#include "Camp.h"
#include "LegacyWriter.h"
#include "TemporaryFolder.h"
#include "engine/Base64.h"
#include "engine/platform/Nodes.h"
#include "engine/platform/Platform.h"
#include "meta/Infomation.h"
#include "meta/RewardOfferClaims.h"
#include "meta/TreasureManager.h"
#include "platform/PlatformSocial.h"
#include "save/CloudRecord.h"
#include "save/CloudSavePayloadCodec.h"
#include "save/CouponManager.h"
#include "save/EconomyInstallState.h"
#include "save/SavePreview.h"

namespace {

using nlohmann::json;
using enum CloudPreviewLoadState;

// Hears what a player is told.
struct Screens : ICloudSaveUiNotifier {
    void RefreshPanels() override {}
    void HandleAccountChanged() override {}
    void ShowSaveResult(bool, const std::string& messageKey) override { told += messageKey + " "; }
    void ShowLoadFailed(const std::string& messageKey) override { told += messageKey + " "; }
    void MarkLoadSucceeded() override { told += "loaded "; }
    static inline std::string told;
};

// Devices with a save each, and one cloud.
class CloudSave : public testing::Test {
protected:
    CloudSave() { TakeUp("first"); }
    ~CloudSave() override {
        camp.reset();
        Store::Close();
        Platform::Close();
    }

    void TakeUp(const std::string& device, const std::string& trouble = "online 1") {
        camp.reset();
        Engine::ResetStatics();
        Store::Open(folder.path + "/" + device);
        Platform::UseEmbedded(folder.path + "/" + device, "", folder.path + "/cloud");
        EXPECT_EQ(Script::Do(trouble), "ok");
        Restart();
    }
    void Restart() {
        camp.reset();
        camp.emplace();
        Hear();
        camp->play.Until([] { return !services.UserData->IsCloudPreviewLoadInProgress(); }, 21);
    }
    static void Hear() { services.UserData->notifier = std::make_unique<Screens>(); }
    static std::string Told() { return std::exchange(Screens::told, ""); }

    std::string Save(double seconds = 1) {
        services.UserData->Save();
        camp->play.Wait(seconds);
        return Told();
    }
    std::string Load(double seconds = 1) {
        services.UserData->Load();
        camp->play.Wait(seconds);
        const std::string told = Told();
        if (told == "loaded ") Return();
        return told;
    }
    void Return() {  // the game starts again
        camp->play.Until([] { return Scenes::Current().name != "Game"; }).Until(&Camp::IsPlaying);
        Hear();
    }
    void Look() {
        services.UserData->PreLoadAnew();
        camp->play.Wait(0.5);
    }
    void SaveElsewhere(int gold) {
        json data = json::parse(InCloud()["data"].get<std::string>());
        data["Gold"] = std::to_string(gold);
        PutIntoCloud("/data", data.dump());
        PutIntoCloud("/revision", InCloud()["revision"].get<int>() + 1);
    }
    void SignIn(const std::string& player) {
        EXPECT_EQ(Script::Do("player " + player), "ok");
        camp->play.Wait(2);
    }
    json InCloud(const std::string& path = "") {
        const std::string id = CloudRecord::UserId();
        return Nodes(folder.path + "/cloud/services.db").Read("cloud/users/" + id + path);
    }
    void PutIntoCloud(const std::string& path, const json& value) {
        Nodes(folder.path + "/cloud/services.db").Write("cloud/users/" + CloudRecord::UserId() + path, value);
    }
    static CloudPreviewLoadState State() { return services.UserData->PreviewState(); }
    static int GoldThere() { return PreviewOf(*services.UserData->UserDataPreview()).gold; }

    TemporaryFolder folder;
    std::optional<Camp> camp;
};

}  // namespace

TEST_F(CloudSave, GoesFromOneDeviceToTheOther) {
    EXPECT_EQ(State(), Empty);
    services.Progression->Gold(700);
    EXPECT_EQ(Save(), "CloudSaveComplete ");
    EXPECT_EQ(State(), Ready);

    TakeUp("second");
    services.Progression->Gold(3);
    EXPECT_EQ(GoldThere(), 700);
    const std::string copy = folder.path + "/second/store.before-load-";
    for (char day = '1'; day <= '9'; ++day) std::ofstream(copy + "2999010" + day + "-120000");  // the clock was wrong
    EXPECT_EQ(Load(), "loaded ");
    EXPECT_EQ(services.Progression->Gold(), 700);
    std::vector<std::string> copies;
    for (auto& file : std::filesystem::directory_iterator(folder.path + "/second"))
        if (file.path().string().starts_with(copy)) copies.push_back(file.path());
    ASSERT_EQ(copies.size(), 5u);
    EXPECT_LT(std::ranges::min(copies), copy + "2999") << "the save that gave way is there";
    services.Progression->Gold(800);
    EXPECT_EQ(Save(), "CloudSaveComplete ");
}

TEST_F(CloudSave, ReplacesOnlyWhatThePlayerHasSeen) {
    services.Progression->Gold(700);
    EXPECT_EQ(Save(), "CloudSaveComplete ");
    for (bool isSave : {true, false}) {
        SaveElsewhere(5000);
        EXPECT_EQ(isSave ? Save() : Load(), "CloudSavedElsewhere ");
        EXPECT_EQ(GoldThere(), 5000);
        EXPECT_EQ(services.Progression->Gold(), 700);
    }
    for (int i = 0; i < 8; ++i) EXPECT_EQ(Save(0.3), "CloudSaveComplete ");
    const json record = InCloud();
    EXPECT_EQ(record["revision"], 11);
    EXPECT_EQ(record["schemaVersion"], "2");
    EXPECT_EQ(record["deviceId"], Store::GetText("CloudSaveDeviceId"));
    EXPECT_EQ(record["backups"].size(), 5u);
    EXPECT_EQ(record["backups"].begin().key(), "r00000000000000000006");
    EXPECT_EQ(record["backups"]["r00000000000000000010"]["replacedBy"], "manual-save");

    services.UserData->Save();
    EXPECT_EQ(Save(), "CloudSaveComplete ") << "he pressed twice";
    Camp::Grid().curMap->mapType = MapType::MapStage;
    EXPECT_EQ(Save() + Load(), "CloudOnlyInCamp CloudOnlyInCamp ");
}

TEST_F(CloudSave, LeavesWhatItCannotReadToWhoCan) {
    struct Case {
        const char* what;
        json record;
        CloudPreviewLoadState state;
        const char *saved, *loaded;
    };
    const std::string save = CloudSavePayloadCodec::Encode(Snapshot());
    std::string newer = save, old = ToBase64(std::string("\0\1\0\0\0\xff\xff\xff\xff\1\0\0\0\0\0\0\0", 17));
    newer.replace(newer.find("\"2\""), 3, "\"3\"");
    const Case cases[] = {
        {"nothing", nullptr, Empty, "CloudSaveComplete ", "CloudLoadEmpty "},
        {"no data", {{"data", "0"}, {"revision", 3}, {"schemaVersion", "2"}}, Empty, "CloudSaveComplete ", "CloudLoadEmpty "},
        {"before revisions", {{"data", save}}, Ready, "CloudSaveComplete ", "loaded "},
        {"a number as text", {{"data", save}, {"revision", " 12 "}, {"schemaVersion", " 2 "}}, Ready, "CloudSaveComplete ", "loaded "},
        {"damaged", {{"data", save.substr(0, 900)}, {"revision", 3}, {"schemaVersion", "2"}}, InvalidData, "CloudSaveComplete ", "CloudLoadInvalid "},
        {"nested without end", {{"data", "{\"SaveVersion\":" + std::string(100'000, '[') + std::string(100'000, ']') + "}"}}, InvalidData, "CloudSaveComplete ", "CloudLoadInvalid "},
        {"damaged, of long ago", {{"data", old}}, InvalidData, "CloudSaveComplete ", "CloudLoadInvalid "},
        {"a newer game's save", {{"data", newer}, {"revision", 3}, {"schemaVersion", "2"}}, InvalidData, "CloudLoadInvalid ", "CloudLoadInvalid "},
        {"a newer game's record", {{"data", save}, {"revision", 3}, {"schemaVersion", "3a"}}, InvalidData, "CloudLoadInvalid ", "CloudLoadInvalid "},
        {"no number", {{"data", save}, {"revision", "x"}}, InvalidData, "CloudLoadInvalid ", "CloudLoadInvalid "},
        {"no record", 5, InvalidData, "CloudLoadInvalid ", "CloudLoadInvalid "},
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        PutIntoCloud("", each.record);
        Look();
        EXPECT_EQ(State(), each.state);
        EXPECT_EQ(services.UserData->HasPreviewData(), each.state == Ready);
        EXPECT_EQ(Load(0.2), each.loaded);
        const json before = InCloud();
        EXPECT_EQ(Save(0.2), each.saved);
        EXPECT_EQ(InCloud() != before, each.saved == std::string("CloudSaveComplete "));
    }
}

TEST_F(CloudSave, EndsInOneTrueResultWhateverBecomesOfAnAnswer) {
    struct Case {
        const char *trouble, *operation, *saved, *loaded;
    };
    const Case cases[] = {
        {"delay", "Read", "CloudSaveFail ", "CloudLoadFail "},
        {"fail", "Read", "CloudSaveFail ", "CloudLoadFail "},
        {"lose", "Read", "CloudSaveFail ", "CloudLoadFail "},
        {"delay", "Transaction", "CloudSaveFail CloudSaveComplete ", "loaded "},  // it comes all the same
        {"fail", "Transaction", "CloudSaveFail ", "loaded "},
        {"lose", "Transaction", "CloudSaveComplete ", "loaded "},                 // only the answer was lost
        {"online", "0", "NoInternet ", "NoInternet "},
    };
    int gold = 100;
    for (const auto& [trouble, operation, saved, loaded] : cases) {
        SCOPED_TRACE(std::string(trouble) + " " + operation);
        for (bool isSave : {true, false}) {
            TakeUp("first");
            services.Progression->Gold(++gold);
            EXPECT_EQ(Save(0.2), "CloudSaveComplete ");
            TakeUp("first");
            Script::Do(std::string(trouble) + " " + operation);
            services.Progression->Gold(++gold);
            std::string told = isSave ? Save(0) : Load(0);
            camp->play.Until([&] { return !(told += Told()).empty(); }, 61).Wait(1);
            EXPECT_EQ(camp->play.Key("Up").Wait(0.5).State()["cloud"]["busy"], false);
            Script::Do(std::string("online 1")), Script::Do(std::string("free ") + operation);
            camp->play.Wait(1);
            EXPECT_EQ(told + Told(), isSave ? saved : loaded);
            if (told == "loaded ") continue;
            Look();
            EXPECT_EQ(Save(), "CloudSaveComplete ");
            EXPECT_EQ(GoldThere(), gold);
            EXPECT_EQ(Load(0.2), "loaded ");
        }
    }
}

TEST_F(CloudSave, WaitsForAnEarlierOne) {
    Script::Do("delay Transaction");
    services.Progression->Gold(100);
    EXPECT_EQ(Save(41), "CloudSaveFail ");
    services.Progression->Gold(200);
    EXPECT_EQ(Save(), "");
    Script::Do("free Transaction");
    camp->play.Wait(1);
    EXPECT_EQ(Told(), "CloudSaveComplete ");
    EXPECT_EQ(GoldThere(), 200);

    for (int i = 0; i < 3; ++i) {  // in one of them nothing has changed here since, not even the time played
        EXPECT_EQ(Save(0.2), "CloudSaveComplete ");
        SaveElsewhere(5000);
        EXPECT_EQ(Save(0.2), "CloudSavedElsewhere ");
        EXPECT_EQ(GoldThere(), 5000);
    }
}

TEST_F(CloudSave, WaitsForNobodyWhoCannotBeSignedIn) {
    for (const char* trouble : {"delay CloudService.SignIn", "fail ServerAccessCode", "lose CloudService.SignIn", "fail Prepare"}) {
        SCOPED_TRACE(trouble);
        TakeUp("first", trouble);
        EXPECT_EQ(State(), Failed);
        EXPECT_EQ(Save(21) + Load(21), "CloudSaveFail CloudLoadFail ");
        Script::Do(std::string("free") + std::strchr(trouble, ' '));
        Look();
        EXPECT_EQ(Save(), "CloudSaveComplete ");
    }
}

TEST_F(CloudSave, OfLongAgoIsLoadedBeforeItIsReplaced) {
    PutIntoCloud("", {{"data", LegacyWriter().Write("UserData", oldFields, true)}});
    Look();
    EXPECT_EQ(GoldThere(), 900);
    EXPECT_EQ(Save(), "CloudLoadFirst ");
    EXPECT_EQ(Load(), "loaded ");
    EXPECT_EQ(services.Progression->Gold(), 900);
    EXPECT_EQ(Save(), "CloudSaveComplete ");

    EXPECT_EQ(CloudSaveUserKey::Create("4711", "google"), "4711");
    EXPECT_EQ(CloudSaveUserKey::Create("a.b", "Goo-gle"), "v2_google_2e7336dc8eba87ef472df568c35482abf2575dc3e5eac0c5c62b8ffaeac2c934");
    EXPECT_TRUE(CloudSaveUserKey::Create(std::string(769, 'a'), "").starts_with("v2_platform_"));
    EXPECT_EQ(CloudPayloadFingerprint::Compute(""), "sha256:47DEQpj8HBSa+/TImW+5JCeuQeRkm5NMpJWZG3hSuFU=");
}

TEST_F(CloudSave, ComesWholeOrNotAtAll) {
    services.Progression->Gold(700);
    EXPECT_EQ(Save(), "CloudSaveComplete ");
    services.Progression->Gold(5);
    camp->play.Wait(1);
    std::filesystem::create_directories(folder.path + "/first/store.new/in the way");  // as a full disk
    EXPECT_EQ(Load(), "NothingIsSaved ");
    EXPECT_EQ(services.Progression->Gold(), 5);
    std::filesystem::remove_all(folder.path + "/first/store.new");
    EXPECT_EQ(Load(), "loaded ");
    EXPECT_EQ(services.Progression->Gold(), 700);
}

TEST_F(CloudSave, BelongsToWhoIsSignedIn) {
    const std::string anna = CloudRecord::UserId();
    services.Progression->Gold(100);
    EXPECT_EQ(Save(), "CloudSaveComplete ");
    EXPECT_TRUE(EconomyInstallState::IsScopeInstalled("account:" + anna));

    for (const char* operation : {"Transaction", "Read"}) {
        SCOPED_TRACE(operation);
        Script::Do(std::string("delay ") + operation);
        services.Progression->Gold(200);
        EXPECT_EQ(operation == std::string("Read") ? Load() : Save(), "");
        SignIn("Bert");
        Script::Do(std::string("free ") + operation);
        camp->play.Wait(1);
        EXPECT_EQ(Told(), "");
        EXPECT_EQ(State(), Empty);
        EXPECT_TRUE(InCloud().is_null());
        EXPECT_EQ(services.Progression->Gold(), 200);
        EXPECT_EQ(camp->play.State()["cloud"]["busy"], false);
        SignIn("Player");
        ASSERT_EQ(State(), Ready);
        EXPECT_EQ(GoldThere(), 200) << "her save had been sent";
    }
    services.Progression->Gold(300);
    services.UserData->Load();
    SignIn("Bert");  // the answer comes before anybody notices
    EXPECT_EQ(Told(), "");
    EXPECT_EQ(services.Progression->Gold(), 300);

    SignIn("Bert");
    EXPECT_FALSE(EconomyInstallState::IsScopeInstalled(EconomyInstallState::CurrentScope())) << "his gifts wait";
    EXPECT_EQ(Save(), "CloudSaveComplete ");
    EXPECT_EQ(Load(), "loaded ");
    EXPECT_TRUE(EconomyInstallState::IsScopeInstalled(EconomyInstallState::CurrentScope()));
}

TEST_F(CloudSave, OfAGuestIsHisWhoSignsIn) {
    camp.reset();
    Store::Close();
    Engine::ResetStatics();
    Platform::UseEmbedded(folder.path + "/guest", "", folder.path + "/cloud");
    for (const char* operation : {"GamesService.SignIn", "SignInSilently"}) Script::Do(std::string("fail ") + operation);
    Restart();
    const std::string guest = EconomyInstallState::CurrentScope();
    EXPECT_TRUE(guest.starts_with("guest:") && EconomyInstallState::IsScopeInstalled(guest));
    EXPECT_EQ(Save() + Load(), "GamesServiceRequire GamesServiceRequire ");

    Script::Do("free GamesService.SignIn");
    SignIn("Anna");
    EXPECT_FALSE(EconomyInstallState::IsScopeInstalled(guest));
    EXPECT_TRUE(EconomyInstallState::IsScopeInstalled(EconomyInstallState::CurrentScope()));
    EXPECT_EQ(Save(), "CloudSaveComplete ");

    Store::SetText("InstalledRewardEconomyScope_v1", "installing:" + EconomyInstallState::CurrentScope());
    services.Progression->Gold(1234);
    Restart();
    camp->play.Until([] { return EconomyInstallState::IsReady(); }).Wait(1);
    EXPECT_NE(services.Progression->Gold(), 1234) << "what was cut short is done at the next start";
}

TEST_F(CloudSave, LetsGiftsAndCodesWaitForTheirPlayer) {
    Nodes(folder.path + "/cloud/services.db").Write("cloud/coupon/CODE", {{"type", "gold&a"}, {"used", "0"}});
    services.Progression->Gold(7000);
    EXPECT_EQ(Save(), "CloudSaveComplete ");
    RewardAdClaimContext gift;
    gift.requestToken = 1, gift.rewardType = "PurchaseGold", gift.claimId = std::string(32, 'a'), gift.earnedAtUtc = "2025-03-01T12:00:00.0000000Z";
    gift.accountScopeId = EconomyInstallState::CurrentScope();
    Script::Do("lose Transaction");
    services.Coupons->UseCoupon("CODE");
    camp->play.Wait(0.5);
    RewardOfferClaims::Add(gift);  // both are cut short by another player

    SignIn("Bert");
    Script::Do("free Transaction");
    EXPECT_EQ(Save(), "CloudSaveComplete ");
    EXPECT_EQ(Load(), "loaded ");
    const int gold = services.Progression->Gold();
    EXPECT_TRUE(services.Treasures->Take(ChestGift::Gold));
    services.Coupons->UseCoupon("CODE");
    camp->play.Wait(2);
    EXPECT_EQ(services.Progression->Gold(), gold + 500);

    SignIn("Player");
    camp->play.Wait(2);
    EXPECT_EQ(services.Progression->Gold(), gold + 500);
    EXPECT_EQ(Load(), "loaded ");
    for (int start = 0; start < 2; ++start, Restart()) {
        camp->play.Wait(3);
        EXPECT_EQ(services.Progression->Gold(), 7000 + 500 + 1000);
    }
}
