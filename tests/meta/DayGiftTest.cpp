#include <filesystem>

#include "Camp.h"
#include "TemporaryFolder.h"
#include "data/ItemTypes.h"
#include "data/PlayerGachaData.h"
#include "engine/platform/Platform.h"
#include "flow/AbyssManager.h"
#include "meta/DailyWeekRewardManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "platform/Manager.h"
#include "ui/CampNews.h"
#include "world/EventTokenManager.h"

namespace {

class DayGiftTest : public testing::Test {
protected:
    DayGiftTest() {
        Platform::UseEmbedded(folder.path, "");
        DateTime::SetUtcNow(DateTime(2025, 3, 1, 23, 59));
        Store::SetInt("TutorialClear", 1);
    }
    ~DayGiftTest() override { Platform::Close(); }

    static void Later(Play& play, double hours) {
        DateTime::SetUtcNow(DateTime::UtcNow() + hours * 3600);
        services.ServerTime->RequestTrustedServerTime();
        play.Wait(0.2);
    }
    static int Has(InventoryItemType item) { return services.Inventory->GetItemCount(item); }

    TemporaryFolder folder;
};

}  // namespace

TEST_F(DayGiftTest, ComesOnceADayFirstByAListThenByChoice) {
    Store::SetText("NoticeDate", "utc-day:max");
    Camp camp;
    Play& play = camp.play;
    auto& gifts = *services.DailyWeekReward;
    play.Wait(0.2);
    EXPECT_FALSE(gifts.IsGiftReady()) << "the guides aren't over";
    services.Progression->tutorial = 5;
    play.Wait(0.2).Press("Fold").Wait(0.7).Press("DayGift").Wait(0.5);
    EXPECT_TRUE(play.Shows("Take")) << "the pad over the room lies beside it";
    play.Press("Leave").Wait(0.5);
    services.Game->FloorStart(false);
    play.Wait(0.1);
    EXPECT_FALSE(play.Shows("DayGift")) << "he is on his way down, and could take nothing there";
    services.Game->FloorStart(true);

    const int gold = services.Progression->Gold(), tokens = Has(InventoryItemType::SkinToken);
    for (int day = 0; day < 14; ++day) {
        EXPECT_TRUE(gifts.IsGiftReady() && gifts.IsWeekOpen() && !gifts.SelectDailyReward(0)) << day;
        EXPECT_EQ(gifts.Day(), day % 7);
        EXPECT_TRUE(gifts.SelectDailyWeekReward()) << day;
        EXPECT_FALSE(gifts.IsGiftReady() || gifts.SelectDailyWeekReward()) << day;
        Later(play, day == 0 ? 0.04 : 24);  // past midnight is another day
    }
    EXPECT_EQ(services.Progression->Gold(), gold + 10000);
    EXPECT_EQ(Has(InventoryItemType::SkinToken), tokens + 200);
    EXPECT_EQ(Has(InventoryItemType::WeeklyTicket), RecordOf<PlayerGachaData>().opensAllHeroes ? 0 : 10);

    const int hourglasses = Has(InventoryItemType::Hourglass);
    EXPECT_TRUE(!gifts.IsWeekOpen() && !gifts.SelectDailyWeekReward() && gifts.SelectDailyReward(2));
    EXPECT_EQ(Has(InventoryItemType::Hourglass), hourglasses + 3);
    EXPECT_FALSE(gifts.SelectDailyReward(1));
    Platform::isOnline = false;
    Later(play, 24);
    EXPECT_FALSE(gifts.IsGiftReady()) << "nobody can tell the day";
}

TEST_F(DayGiftTest, TheAbyssGrowsOnlyForWhoHasWonIt) {
    Store::SetInt("AbyssLevel", 100);
    Camp camp;
    camp.play.Wait(3);
    EXPECT_EQ(services.Abyss->AbyssLevelLimit(), 100);
}

TEST_F(DayGiftTest, NewsAtHomeComeOneByOne) {
    Store::SetText("Inventory", "FallToken_12;ChristmasToken_100000000");
    Store::SetInt("AbyssEyeClear", 1);
    Camp camp;
    Play& play = camp.play;
    services.Progression->tutorial = 5;
    auto isOpen = [&](const char* panel) { return [&, panel] { return play.State()["panels"].dump().find(panel) != std::string::npos; }; };

    play.Until(isOpen("GainPopup")).Wait(0.5);
    EXPECT_EQ(Has(InventoryItemType::AbyssEye), 1);
    EXPECT_FALSE(Store::GetBool("AbyssEyeClear"));
    play.Press("Take").Until(isOpen("OldTokensPanel")).Wait(0.4);
    const int gold = services.Progression->Gold();
    play.Press("Exchange").Wait(0.3);
    EXPECT_EQ(services.Progression->Gold(), gold + 600);
    EXPECT_EQ(Has(InventoryItemType::ChristmasToken), 100000000) << "one kind each time";
    services.EventTokens->ExchangeEventToken();
    EXPECT_EQ(services.Progression->Gold(), std::numeric_limits<int>::max());

    play.Until(isOpen("NoticePanel")).Wait(0.4).Press("NotToday").Wait(1);
    EXPECT_EQ(Store::GetText("NoticeDate"), "utc-day:2025-03-01");
    EXPECT_TRUE(play.State()["panels"].empty());
    Store::SetText("NoticeDate", "utc-day:2126-03-01");  // a wrong clock was believed
    Later(play, 24);
    play.Until(isOpen("NoticePanel")).Wait(0.4).Press("Leave").Wait(1);
    EXPECT_TRUE(play.State()["panels"].empty()) << "once a day";

    Camp::Stand(4, 8);
    EXPECT_TRUE(CampNews::IsQuiet());
    play.Key("Up").Wait(0.3);
    EXPECT_FALSE(CampNews::IsQuiet()) << "the gate opens for him";
}

TEST_F(DayGiftTest, WhatAFullDiskRefusesHoldsUpNoOtherNews) {
    Store::Open(folder.path + "/save");
    std::filesystem::create_directories(folder.path + "/save/store.new/in the way");
    for (const char* key : {"TutorialClear", "AbyssEyeClear"}) Store::SetInt(key, 1);
    {
        Camp camp;
        services.Progression->tutorial = 5;
        camp.play.Until([&] { return camp.play.Shows("Confirm"); }).Press("Confirm");  // he is told that nothing can be saved
        camp.play.Until([&] { return camp.play.State()["panels"].dump().find("NoticePanel") != std::string::npos; }, 20);
        EXPECT_TRUE(Store::GetBool("AbyssEyeClear")) << "it is his when he comes home next time";
        EXPECT_EQ(Has(InventoryItemType::AbyssEye), 0);
        EXPECT_EQ(std::exchange(Log::exceptions, {}).size(), 1u);
        std::filesystem::remove_all(folder.path + "/save/store.new");
    }
    Store::Close();
}
