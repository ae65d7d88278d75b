#include <sys/resource.h>

#include <csignal>
#include <fstream>

#include "../Camp.h"
#include "../TemporaryFolder.h"
#include "data/ItemTypes.h"
#include "dungeon/MapLobby.h"
#include "engine/platform/Platform.h"
#include "flow/ArcadeManager.h"
#include "meta/AchieveManager.h"
#include "meta/ArcadeCoinRuntimeService.h"
#include "meta/DailyWeekRewardManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "meta/RewardOfferClaims.h"
#include "meta/TreasureManager.h"
#include "platform/Manager.h"
#include "platform/NotificationManager.h"
#include "save/EconomyInstallState.h"
#include "save/UserDataManager.h"
#include "ui/Alram.h"
#include "ui/ChestPanel.h"
#include "ui/GainPopup.h"
#include "ui/UIManager.h"

namespace {

constexpr const char* anna = "account:anna";
constexpr const char* guest = "guest:0123456789abcdef0123456789abcdef";

RewardAdClaimContext Claim(const char* type, const char* scope, char id) {
    RewardAdClaimContext claim;
    claim.requestToken = 1;
    claim.rewardType = type;
    claim.claimId = std::string(32, id);
    claim.earnedAtUtc = "2025-03-01T12:00:00.0000000Z";
    claim.claimDate = "utc-day:2025-03-01";
    claim.accountScopeId = scope;
    claim.arcadeAdCountAtRequest = 1;
    return claim;
}

struct RewardClaimsTest : testing::Test {
    ~RewardClaimsTest() override { Store::Close(); }
};

}  // namespace

TEST_F(RewardClaimsTest, OfSeveralPlayersWaitBesideEachOther) {
    RewardOfferClaims::Add(Claim("PurchaseGold", anna, 'a'));
    RewardOfferClaims::Add(Claim("DailyReward", guest, 'b'));
    EXPECT_EQ(RewardOfferClaims::Of(anna)->rewardType, "PurchaseGold");
    EXPECT_EQ(RewardOfferClaims::Of(guest)->rewardType, "DailyReward");
    EXPECT_FALSE(RewardOfferClaims::Of("account:ben"));

    RewardOfferClaims::FollowGuestToAccount(guest, "account:ben");
    EXPECT_FALSE(RewardOfferClaims::Of(guest));
    RewardOfferClaims::End(*RewardOfferClaims::Of("account:ben"));
    EXPECT_TRUE(RewardOfferClaims::Of(anna) && !RewardOfferClaims::Of("account:ben"));
    RewardOfferClaims::End(*RewardOfferClaims::Of(anna));
    EXPECT_FALSE(Store::Has("PendingEarnedRewardedAd_v1") || Store::Has("WaitingEarnedRewardedAds_v1"));
}

TEST_F(RewardClaimsTest, EndWhereTheInstalledRecordContainsThem) {
    RewardOfferClaims::Add(Claim("PurchaseGold", anna, 'a'));  // the next one is two hours later
    RewardOfferClaims::Add(Claim("DailyReward", anna, 'b'));
    RewardOfferClaims::Add(Claim("ArcadeCoin", anna, 'c'));
    GameManager::purchaseGoldADTime = DateTime(2025, 3, 1, 13, 59, 59, DateTime::Kind::Utc);
    GameManager::dailyRewardDate = DateTime(2025, 3, 1);
    RewardOfferClaims::MergeAfterCloudInstall(guest);
    EXPECT_EQ(RewardOfferClaims::Of(anna)->rewardType, "ArcadeCoin");
    RewardOfferClaims::MergeAfterCloudInstall(anna);
    RewardOfferClaims::End(*RewardOfferClaims::Of(anna));
    EXPECT_EQ(RewardOfferClaims::Of(anna)->rewardType, "PurchaseGold") << "the day's gift is in the record";
    GameManager::purchaseGoldADTime = DateTime(2025, 3, 1, 14, 0, 0, DateTime::Kind::Utc);
    RewardOfferClaims::MergeAfterCloudInstall(anna);
    EXPECT_FALSE(RewardOfferClaims::Of(anna));
}

// What is stored can come from another version, or be damaged.
TEST_F(RewardClaimsTest, AreThrownAwayIfTheyAreNone) {
    RewardOfferClaims::Add(Claim("PurchaseGold", anna, 'a'));
    const std::string whole = Store::GetText("PendingEarnedRewardedAd_v1");
    EXPECT_TRUE(whole.starts_with(R"({"version":3,"requestToken":1,"rewardType":"PurchaseGold","claimId":"aaaa)")) << whole;
    EXPECT_TRUE(whole.ends_with(R"("auxiliaryTimeTarget":"","forceEconomyRebase":false})")) << whole;
    EXPECT_EQ(std::ranges::count(whole, ':'), 42 + 4) << "its members, an account, a time and a day";

    const std::pair<const char*, const char*> damages[] = {
        {R"("version":3)", R"("version":4)"}, {R"("requestToken":1)", R"("requestToken":0)"}, {"PurchaseGold", "Total"}, {"PurchaseGold", "Revive"},
        {"PurchaseGold", "Nothing"}, {"aaaaaaaa", "aaaa-aaaa"}, {"account:anna", ""}, {"2025-03-01T", "yesterday"}, {"{", "["}, {whole.c_str(), "7"}};
    for (const auto& [from, to] : damages) {
        Store::SetText("PendingEarnedRewardedAd_v1", std::string(whole).replace(whole.find(from), std::strlen(from), to));
        EXPECT_FALSE(RewardOfferClaims::Of(anna)) << to;
        EXPECT_FALSE(Store::Has("PendingEarnedRewardedAd_v1")) << to;
    }
    Store::SetText("PendingEarnedRewardedAd_v1", whole);
    EXPECT_TRUE(RewardOfferClaims::Of(anna));
}

// ---- How they are handed over ----

namespace {

const DateTime noon(2025, 3, 1, 12, 0, 0, DateTime::Kind::Utc);

// What gifts change
struct Wealth {
    int gold = 0, hourglasses = 0, tokens = 0, coins = 0, coinsOfToday = 0, chest = 0, goldCount = 0;
    static Wealth Now() {
        auto has = [](InventoryItemType item) { return services.Inventory->GetItemCount(item); };
        return {services.Progression->Gold(), has(InventoryItemType::Hourglass), has(InventoryItemType::SkinToken), has(InventoryItemType::ArcadeCoin),
                ArcadeManager::ArcadeADCount, TreasureManager::ChestExperience(), services.Achievements->AchieveCount[Achieve::GetGold]};
    }
    Wealth Since(const Wealth& before) const {
        return {gold - before.gold, hourglasses - before.hourglasses, tokens - before.tokens, coins - before.coins,
                coinsOfToday - before.coinsOfToday, chest - before.chest, goldCount - before.goldCount};
    }
    bool operator==(const Wealth&) const = default;
    friend void PrintTo(const Wealth& all, std::ostream* out) {
        *out << all.gold << " gold, " << all.hourglasses << " hourglasses, " << all.tokens << " tokens, " << all.coins << " coins, " << all.coinsOfToday
             << " offers, " << all.chest << " experience, " << all.goldCount << " counted";
    }
};

class RewardOffersTest : public testing::Test {
protected:
    RewardOffersTest() {
        Store::Open(folder.path);
        Store::SetInt("ChestExperience", 15);
        Store::SetInt("TutorialClear", 1);
        Store::SetInt("DailyWeekCheck", 14);
        Store::SetText("NoticeDate", "utc-day:2025-03-01");
        Platform::UseEmbedded(folder.path, "");
        DateTime::SetUtcNow(noon);
        camp.emplace();
        services.Progression->tutorial = 5;
        camp->play.Wait(1.5);
        while (services.Inventory->ArcadeCoin() > 2) ArcadeCoinRuntimeService().TryChangeCoinCount(-1);
    }
    ~RewardOffersTest() override {
        camp.reset();
        Store::Close();
        Platform::Close();
        GamesService::localPlayer = "Player";
    }
    static RewardAdClaimContext Earned(const char* type, char id = 'a', const std::string& scope = EconomyInstallState::CurrentScope()) {
        RewardAdClaimContext claim = Claim(type, scope.c_str(), id);
        claim.rewardAmount = 7;
        return claim;
    }
    bool IsWaiting() { return camp->play.State().contains("claim"); }

    const TemporaryFolder folder;
    std::optional<Camp> camp;
};

}  // namespace

// The game was killed between the claim and its gift.
TEST_F(RewardOffersTest, ComeWhenTheGameRunsAgainAndOnlyOnce) {
    struct Case {
        const char* type;
        Wealth gain;
        const Saved<DateTime>* next = nullptr;
        double hours = 0;
    };
    const Case cases[] = {
        {"PurchaseGold", {.gold = 7, .chest = 1, .goldCount = 7}, &GameManager::purchaseGoldADTime, 2},
        {"PurchaseCandle", {.hourglasses = 7, .chest = 1}, &GameManager::purchaseHourGlassADTime, 1},
        {"PurchaseBuff", {.chest = 1}, &GameManager::purchaseBuffADTime, 0.5},
        {"DailyReward", {.hourglasses = 3, .tokens = 10}},
        {"ArcadeCoin", {.coins = 1, .coinsOfToday = -1}}};
    DateTime::SetUtcNow(noon + 600);
    services.ServerTime->RequestTrustedServerTime();
    for (const Case& gift : cases) {
        SCOPED_TRACE(gift.type);
        const Wealth before = Wealth::Now();
        RewardOfferClaims::Add(Earned(gift.type));
        EXPECT_EQ(camp->play.State()["claim"], gift.type);
        camp->play.Wait(1.1);
        EXPECT_FALSE(IsWaiting());
        EXPECT_EQ(Wealth::Now().Since(before), gift.gain);
        if (gift.next) EXPECT_EQ(gift.next->operator()().ToUtc(), noon + gift.hours * 3600) << "from when it was earned";
        camp->play.Wait(2);
        EXPECT_EQ(Wealth::Now().Since(before), gift.gain);
    }
    EXPECT_GT(services.Treasures->MinutesLeft(), 28) << "its half hour begins when he has it";

    ArcadeManager::ArcadeADCount = 0;  // his other device took them, and this one has loaded its progress
    const Wealth before = Wealth::Now();
    RewardOfferClaims::Add(Earned("ArcadeCoin", 'b'));
    camp->play.Wait(1.1);
    EXPECT_EQ(Wealth::Now().Since(before), (Wealth{.coins = 1})) << "nor is it in the way of other gifts";
    EXPECT_EQ(camp->play.State()["panels"], nlohmann::json{"GainPopup"}) << "the day's gift is shown, since his window went with the game";
}

// He asked before midnight, and asks again after it.
TEST_F(RewardOffersTest, OfYesterdayLeaveHimTodays) {
    DateTime::SetUtcNow(noon + 13 * 3600);
    services.ServerTime->RequestTrustedServerTime();
    camp->play.Wait(0.2);
    DailyWeekRewardManager& gifts = *services.DailyWeekReward;
    const int tokens = Wealth::Now().tokens;
    RewardOfferClaims::Add(Earned("DailyReward"));
    EXPECT_TRUE(gifts.SelectDailyReward(DailyWeekRewardManager::both));
    EXPECT_FALSE(gifts.hasCome) << "he reads of it at once, and not again";
    EXPECT_EQ(GameManager::dailyRewardDate(), DateTime(2025, 3, 1));
    EXPECT_TRUE(gifts.SelectDailyReward(DailyWeekRewardManager::both));
    EXPECT_EQ(Wealth::Now().tokens, tokens + 20);
    EXPECT_FALSE(gifts.IsGiftReady());
}

// Another version had begun to hand them over.
TEST_F(RewardOffersTest, ThatAnotherVersionBeganAreFinished) {
    RewardAdClaimContext claim = Earned("PurchaseGold");
    claim.appliedSteps = RewardStepGold;
    Store::SetText("LastGrantedRewardAdChestStep_v1", claim.claimId + ":64");
    const Wealth before = Wealth::Now();
    RewardOfferClaims::Add(claim);
    camp->play.Wait(1.1);
    EXPECT_EQ(Wealth::Now().Since(before), (Wealth{.goldCount = 7}));

    claim = Earned("ArcadeCoin", 'b');
    claim.primaryBase = 2, claim.primaryTarget = 3, claim.arcadeAdCountBase = 5, claim.arcadeAdCountTarget = 4;
    claim.auxiliaryTimeBase = GameManager::arcadeCoinTime->ToUtc().Text();
    claim.auxiliaryTimeTarget = (GameManager::arcadeCoinTime->ToUtc() - 3600).Text();
    Store::SetText("LastGrantedArcadeRewardOfferInventoryStep_v1", claim.claimId);
    RewardOfferClaims::Add(claim);
    camp->play.Wait(2.1);
    EXPECT_EQ(Wealth::Now().Since(before), (Wealth{.coins = 1, .coinsOfToday = -1, .goldCount = 7})) << "they follow from their time";
    EXPECT_FALSE(IsWaiting());
}

TEST_F(RewardOffersTest, WaitWhileNothingCanBeStored) {
    const Wealth before = Wealth::Now();
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    const rlimit full{1, usual.rlim_max};
    for (const bool isEarned : {false, true}) {
        if (isEarned) RewardOfferClaims::Add(Earned("PurchaseCandle"));
        setrlimit(RLIMIT_FSIZE, &full);
        EXPECT_FALSE(services.Treasures->Take(ChestGift::Hourglass));
        camp->play.Wait(0.3).Press("Confirm").Wait(1.1);  // he was told
        EXPECT_EQ(IsWaiting(), isEarned);
        EXPECT_EQ(Wealth::Now(), before);
        setrlimit(RLIMIT_FSIZE, &usual);
        camp->play.Wait(1.5);
        EXPECT_EQ(Wealth::Now().Since(before), (isEarned ? Wealth{.hourglasses = 7, .chest = 1} : Wealth{}));
    }
}

TEST_F(RewardOffersTest, WaitUntilTheirPlayerIsBackWithHisProgress) {
    auto signIn = [&](const char* player) {
        EXPECT_EQ(Script::Do(std::string("player ") + player), "ok");
        camp->play.Wait(2);
    };
    auto load = [&] {
        services.UserData->Load();
        camp->play.Wait(1).Until(&Camp::IsPlaying).Wait(2);
    };
    services.UserData->Save();
    camp->play.Wait(0.5);
    const int gold = services.Progression->Gold();
    RewardOfferClaims::Add(Earned("PurchaseGold"));  // and somebody else takes the device
    signIn("Ben");
    EXPECT_FALSE(services.Treasures->Take(ChestGift::Gold)) << "this isn't his progress";
    camp->play.Wait(0.5).Press("Confirm").Wait(0.5);
    EXPECT_EQ(camp->play.State()["panels"], nlohmann::json{"CloudPopup"}) << "there he can make it his";
    camp->play.Press("Leave").Wait(0.5);

    services.UserData->Save();
    camp->play.Wait(1);
    load();
    EXPECT_TRUE(services.Treasures->Take(ChestGift::Gold));
    EXPECT_EQ(services.Progression->Gold(), gold + 700);

    signIn("Player");
    EXPECT_EQ(services.Progression->Gold(), gold + 700);
    load();
    EXPECT_EQ(services.Progression->Gold(), gold + 7);
    load();
    EXPECT_EQ(services.Progression->Gold(), gold) << "as he had saved it, and once";
}

TEST_F(RewardOffersTest, AreNotLostToAWrongClock) {
    GameManager::dailyRewardDate = GameManager::arcadeCoinADDate = BusinessDay(noon + 1e9);
    ArcadeManager::ArcadeADCount = 0;
    camp->play.Wait(1.1);
    EXPECT_TRUE(services.DailyWeekReward->IsGiftReady() && ArcadeManager::ArcadeADCount > 0);
    GameManager::purchaseGoldADTime = noon + 1e9;                      // thirty years
    EXPECT_TRUE(services.RewardOffers->TimeTo(RewardOfferType::PurchaseGold).empty());
    EXPECT_TRUE(services.Treasures->Take(ChestGift::Gold));
    EXPECT_EQ(services.RewardOffers->TimeTo(RewardOfferType::PurchaseGold), "2:00:00");
    GameManager::purchaseHourGlassADTime = noon + 1e9;
    Wealth before = Wealth::Now();
    RewardOfferClaims::Add(Earned("PurchaseCandle", 'b'));             // and the game was killed
    camp->play.Wait(1.1);
    EXPECT_EQ(Wealth::Now().Since(before), (Wealth{.hourglasses = 7, .chest = 1}));
    before = Wealth::Now();
    RewardAdClaimContext tomorrow = Earned("DailyReward");
    tomorrow.claimDate = "utc-day:2025-03-02";
    for (double wait : {1.1, 0.0}) {
        GameManager::dailyRewardDate.Forget();
        RewardOfferClaims::Add(tomorrow);
        camp->play.Wait(wait);
        EXPECT_EQ(IsWaiting(), wait == 0);
        EXPECT_EQ(Wealth::Now(), before);
        EXPECT_TRUE(services.DailyWeekReward->SelectDailyReward(DailyWeekRewardManager::both)) << "today's is still his";
        EXPECT_EQ(Wealth::Now().Since(std::exchange(before, Wealth::Now())), (Wealth{.hourglasses = 3, .tokens = 10}));
    }
}

TEST_F(RewardOffersTest, TakeTheirHoursAlsoInTheNightWhenTheClocksAreSetBack) {
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1), tzset();
    auto at = [&](int hour, int minute) {      // in UTC; at 1:00 it is 3:00 there, and then 2:00 again
        DateTime::SetUtcNow(DateTime(2025, 10, hour > 12 ? 25 : 26, hour, minute, 0, DateTime::Kind::Utc));
        services.ServerTime->RequestTrustedServerTime();
        camp->play.Wait(0.3);
    };
    const RewardOfferManager& offers = *services.RewardOffers;
    const Object& sign = *Ref(&Camp::Room()).As<MapLobby>()->campFireBallon;
    at(22, 20);
    for (RewardOfferType offer : {RewardOfferType::GetExp, RewardOfferType::BonfireSummon}) EXPECT_TRUE(services.RewardOffers->Give(offer, [] {}));
    EXPECT_EQ(offers.TimeTo(RewardOfferType::BonfireSummon), "3:00:00");
    EXPECT_FALSE(services.RewardOffers->Give(RewardOfferType::BonfireSummon, [] {}));
    at(0, 30);
    EXPECT_FALSE(sign.ActiveSelf());
    at(1, 21);
    EXPECT_TRUE(sign.ActiveSelf() && offers.IsReady(RewardOfferType::BonfireSummon));
    unsetenv("TZ"), tzset();
}

TEST_F(RewardOffersTest, SignTheirPlayerInFirst) {
    const Wealth before = Wealth::Now();
    for (const bool mayHe : {false, true}) {
        EXPECT_EQ(Script::Do("signout"), "ok");
        EXPECT_EQ(Script::Do(mayHe ? "free GamesService.SignIn" : "fail GamesService.SignIn"), "ok");
        camp->play.Wait(1.1);
        EXPECT_FALSE(ChestPanel::Take(ChestGift::Gold));
        camp->play.Wait(0.5);
        EXPECT_EQ(Wealth::Now().chest - before.chest, mayHe);
        EXPECT_EQ(services.Alert->IsOpend(), !mayHe);
        EXPECT_EQ(IsShown(&services.Ui->Get<GainPopup>().ThisObject()), mayHe);
        services.Alert->Close();
    }
}

TEST_F(RewardOffersTest, RemindHimAlsoAfterARestart) {
    NotificationManager::isWanted[PushDataID::Gold] = true;
    EXPECT_TRUE(services.Treasures->Take(ChestGift::Gold));
    camp.reset();
    Platform::notifications = NotificationService::Embedded();  // it has forgotten them
    camp.emplace();
    ASSERT_EQ(Platform::notifications->Scheduled().size(), 1u);
    EXPECT_NEAR(Platform::notifications->Scheduled().at(Int(PushDataID::Gold)).time.ToUtc() - GameManager::purchaseGoldADTime->ToUtc(), 0, 1);
}

TEST_F(RewardOffersTest, AreHisAlsoWhenThePhoneRefusesToRemindHim) {
    struct Refusing : NotificationService {
        void AddChannel(const std::string&, const std::string&, const std::string&) override {}
        void Schedule(const Notification&) override { throw Error("no permission"); }
        void Cancel(int) override {}
        const std::map<int, Notification>& Scheduled() const override { return none; }
        std::map<int, Notification> none;
    };
    Platform::notifications = std::make_shared<Refusing>();
    NotificationManager::isWanted[PushDataID::Gold] = true;
    EXPECT_TRUE(services.Treasures->Take(ChestGift::Gold));
}

// He plays on while his disk is full, and over midnight.
TEST_F(RewardOffersTest, OfTheArcadeComeBackWhenTheDiskHasRoomAgain) {
    ArcadeManager::ArcadeADCount = 0;
    camp->play.Wait(1);
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    const rlimit full{1, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    DateTime::SetUtcNow(noon + 24 * 3600);
    services.ServerTime->RequestTrustedServerTime();
    camp->play.Wait(3);
    EXPECT_EQ(ArcadeManager::ArcadeADCount, 0);
    setrlimit(RLIMIT_FSIZE, &usual);
    camp->play.Wait(2);
    EXPECT_GT(ArcadeManager::ArcadeADCount, 0);
}

TEST_F(RewardOffersTest, AreReportedWithWhatBecameOfThem) {
    EXPECT_TRUE(services.RewardOffers->ShowReward(RewardOfferType::PurchaseGold, [] {}));
    EXPECT_FALSE(services.RewardOffers->ShowReward(RewardOfferType::PurchaseGold, [] {}));
    camp->play.Wait(2);
    std::ifstream file(folder.path + "/analytics.jsonl");
    std::vector<std::string> told;
    for (std::string line; std::getline(file, line);) {
        const auto event = nlohmann::json::parse(line);
        if (event.contains("RewardType")) told.push_back(event["RewardType"]);
        if (event.value("funnel_action", "").starts_with("reward_ad")) told.push_back(event["funnel_action"].get<std::string>() + " " + event["action_detail"].get<std::string>());
    }
    std::ranges::sort(told);
    EXPECT_EQ(told, (std::vector<std::string>{"PurchaseGold", "reward_ad_requested PurchaseGold", "reward_ad_requested PurchaseGold",
                                              "reward_ad_unavailable PurchaseGold/ContextExpired"}));
}
