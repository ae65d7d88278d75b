#include "save/CouponManager.h"

#include "Camp.h"
#include "TemporaryFolder.h"
#include "data/ItemTypes.h"
#include "data/StringManager.h"
#include "engine/platform/Nodes.h"
#include "engine/platform/Platform.h"
#include "meta/ArtifactManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "save/EconomyInstallState.h"
#include "ui/GainPopup.h"
#include "ui/NotePopup.h"
#include "ui/PausePanel.h"
#include "ui/UIManager.h"
#include "world/EventTokenManager.h"

namespace {

using nlohmann::json;
using enum InventoryItemType;

// A signed-in player in his camp, with the pause open where codes are typed.
class Coupons : public testing::Test {
protected:
    Coupons() {
        Platform::UseEmbedded(folder.path, "");
        ToEntry();
    }
    ~Coupons() override { Platform::Close(); }

    void Start() {
        camp.reset();
        Clock::timeScale = 1;
        camp.emplace();
    }
    static void LoadOwnProgress() {
        EXPECT_TRUE(EconomyInstallState::CurrentScope().starts_with("account:"));
        Store::SetText("InstalledRewardEconomyScope_v1", EconomyInstallState::CurrentScope());
    }
    void ToEntry() {
        Start();
        LoadOwnProgress();
        camp->play.Wait(1.5).Key("Escape").Wait(0.5).Press("Tab_Account").Wait(0.2);
    }
    json InCloud(const std::string& code) const { return Nodes(folder.path + "/services.db").Read("cloud/coupon/" + code); }
    void PutIntoCloud(const std::string& code, const char* type, const char* used = "0") const {
        Nodes(folder.path + "/services.db").Write("cloud/coupon/" + code, {{"type", type}, {"used", used}});
    }

    // What he is told then: a sentence, or the numbers below what he got.
    std::string Type(const std::string& code, double seconds = 0.5) {
        services.Ui->Get<PausePanel>().couponInput->Set(code);
        camp->play.Press("Redeem").Wait(seconds);
        return Told();
    }
    std::string Told() {
        std::string told;
        if (NotePopup& note = services.Ui->Get<NotePopup>(); note.ThisObject().IsActive()) {
            told = note.text->Get();
            camp->play.Press("Confirm").Wait(0.3);
        }
        if (GainPopup& gain = services.Ui->Get<GainPopup>(); gain.ThisObject().IsActive()) {
            for (Object* card : gain.gains->Children())
                if (card->ActiveSelf()) told.append(told.empty() ? "" : " ").append(card->Child("Count")->Find<Text>()->Get());
            camp->play.Press("Take").Wait(0.3);
        }
        return told;
    }
    static std::string Words(const char* id) { return services.Strings->GetString(id); }

    TemporaryFolder folder;
    std::optional<Camp> camp;
};

}  // namespace

TEST_F(Coupons, BringWhatTheirTypeSaysAndOnlyOnce) {
    struct Case {
        const char *type, *shown;
        int gold = 0;
        InventoryItemType item = Total;
        int count = 0;
    };
    const Case cases[] = {
        {"gold&a", "1000", 1000},
        {"gold&g", "250000", 250000},
        {"hourglass&d", "45", 0, InventoryItemType::Hourglass, 45},
        {"costume&b", "130", 0, SkinToken, 130},
        {"stone&c", "5 5 5 5 5 5 5 5"},
        {"artifactpiece2&d", "10", 0, Artifact1, 10},
        {"artifact4&b", "3"},
        {"eventtoken&c", "150", 0, HalloweenToken, 150},
        {"event&a3", "1 1 1"},
        {"event&p1", "2000 3 1 1 1", 2000, InventoryItemType::Hourglass, 3},
        {"event&e1", "50", 0, HalloweenToken, 50}};
    services.EventTokens->eventTokenEvent = true;
    services.EventTokens->eventTokenType = EventToken::HalloweenToken;
    for (const Case& coupon : cases) {
        const std::string code = "CODE" + std::to_string(&coupon - cases);
        PutIntoCloud(code, coupon.type);
        const int gold = services.Progression->Gold(), count = coupon.count ? services.Inventory->GetItemCount(coupon.item) : 0;
        EXPECT_EQ(Type(" " + code + " "), coupon.shown) << coupon.type;
        EXPECT_EQ(services.Progression->Gold(), gold + coupon.gold) << coupon.type;
        if (coupon.count) EXPECT_EQ(services.Inventory->GetItemCount(coupon.item), count + coupon.count) << coupon.type;
        EXPECT_EQ(Type(code), Words("UsedCoupon")) << coupon.type;
        EXPECT_EQ(services.Progression->Gold(), gold + coupon.gold) << coupon.type;
    }
    EXPECT_EQ(ArtifactManager::Level(3), 3);
    EXPECT_TRUE(std::ranges::all_of(ArtifactManager::Stone(), [](int level) { return level >= 5; }));
    EXPECT_FALSE(CouponManager::pending.IsStored());
}

// Else his next load would take away what they brought.
TEST_F(Coupons, WaitUntilHisOwnProgressIsHere) {
    PutIntoCloud("EARLY", "gold&a");
    const int gold = services.Progression->Gold();
    Store::SetText("InstalledRewardEconomyScope_v1", "account:Somebody");
    EXPECT_EQ(Type("EARLY"), Words("CouponNeedsOwnProgress"));
    EXPECT_EQ(services.Progression->Gold(), gold);
    LoadOwnProgress();
    EXPECT_EQ(Type("EARLY"), "1000");
}

TEST_F(Coupons, ThatBringNothingAreRefusedAndNotUsedUp) {
    for (const char* type : {"gold&h", "gold&A", "gold&ab", "gold", "event&a9", "eventtoken&a", "event&e1"}) {
        PutIntoCloud("CODE", type);
        EXPECT_EQ(Type("CODE"), Words("NoCoupon")) << type;
        EXPECT_EQ(InCloud("CODE")["used"], "0") << type;
    }
    EXPECT_EQ(Infomation::UsedEventCoupons->size(), 0u);
    PutIntoCloud("CODE", "event&a1", "1");
    EXPECT_EQ(Type("CODE"), Words("TerminatedEvnetCoupon"));
    for (const char* code : {"", "NONE", "CODE/type", "../users", "A;B", "A.B", "A\nB"}) EXPECT_EQ(Type(code), Words("NoCoupon")) << code;
}

TEST_F(Coupons, CutShortAnywhereArePaidOnceWhenTheirPlayerIsBack) {
    GamesService::localPlayer = "Anna";
    ToEntry();
    PutIntoCloud("CODE", "gold&a");
    const int gold = services.Progression->Gold();
    Replies::Lose(NAME_OF(CloudService, Transaction));
    EXPECT_EQ(Type("CODE", 12), Words("NoCoupon"));
    EXPECT_EQ(services.Progression->Gold(), gold);
    Replies::Free(NAME_OF(CloudService, Transaction));

    GamesService::localPlayer = "Ben";
    ToEntry();
    EXPECT_EQ(Type("CODE"), "") << "it waits for Anna";
    EXPECT_EQ(services.Progression->Gold(), gold);

    GamesService::localPlayer = "Anna";
    Start();
    camp->play.Wait(3);
    EXPECT_EQ(services.Progression->Gold(), gold) << "this is Ben's progress, which her next load would replace";
    for (const char* player : {"Ben", "Anna"}) {
        GamesService::localPlayer = player;
        Platform::games->SignIn().Forget();
        camp->play.Wait(2);
        EXPECT_EQ(services.Progression->Gold(), gold) << "nor is it his, even before anybody notices that he is back";
    }
    LoadOwnProgress();
    camp->play.Until([&] { return services.Progression->Gold() == gold + 1000; });
    EXPECT_EQ(Told(), "1000");
    ToEntry();
    EXPECT_EQ(Type("CODE"), Words("UsedCoupon"));
    EXPECT_EQ(services.Progression->Gold(), gold + 1000);
}

TEST_F(Coupons, ShowOnlyWhatIsStored) {
    for (const char* type : {"gold&a", "event&a1"}) {
        Store::Open(folder.path + "/save");
        ToEntry();
        PutIntoCloud("CODE", type);
        const int gold = services.Progression->Gold();
        const CheckedName answer = type[0] == 'g' ? NAME_OF(CloudService, Transaction) : NAME_OF(CloudService, Read);
        TaskSource<> held = Replies::Hold(answer);
        EXPECT_EQ(Type("CODE"), "");
        camp->play.Wait(1);
        std::filesystem::create_directories(folder.path + "/save/store.new/in the way");  // as a full disk
        held.Complete();
        camp->play.Wait(0.5);
        EXPECT_EQ(Told(), Words("NoCoupon")) << type;
        EXPECT_EQ(services.Progression->Gold(), gold);
        Replies::Free(answer);
        std::filesystem::remove_all(folder.path + "/save/store.new");
        EXPECT_EQ(Type("CODE"), type[0] == 'g' ? "1000" : "3000");
        camp.reset();
        Store::Close();
    }
}
