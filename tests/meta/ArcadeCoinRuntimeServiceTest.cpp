#include "meta/ArcadeCoinRuntimeService.h"

#include <gtest/gtest.h>

#include "TemporaryFolder.h"
#include "data/ItemTypes.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Store.h"
#include "engine/platform/Platform.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "meta/InventoryManager.h"
#include "platform/Manager.h"

namespace {

constexpr auto token = InventoryItemType::SkinToken;

class ArcadeCoinRuntimeServiceTest : public testing::Test {
protected:
    ArcadeCoinRuntimeServiceTest() {
        Clock::DriveByHand();
        Platform::UseEmbedded(folder.path, "");
        Object& managers = Object::Make("Managers");
        managers.Add<Manager>();
        for (int i = 0; i < 20; ++i) Engine::Frame(0.1);
        managers.SetActive(false);  // the others are only asked for what they keep
        game = &managers.Add<GameManager>(), arcade = &managers.Add<ArcadeManager>(),
        inventory = &managers.Add<InventoryManager>();
        Have(3);
    }
    ~ArcadeCoinRuntimeServiceTest() override {
        Platform::Close();
        Clock::DriveByHand(false);
    }
    void Have(int count) {
        game->arcadeCoinTime = *coins.SynchronizeArcadeCoinRecharge() + (4.5 - count) * 3600;
        coins.SynchronizeArcadeCoinRecharge();
        ASSERT_EQ(inventory->ArcadeCoin(), count);
    }

    TemporaryFolder folder;
    Ref<GameManager> game;
    Ref<ArcadeManager> arcade;
    Ref<InventoryManager> inventory;
    ArcadeCoinRuntimeService coins;
    const std::string claim = "0123456789abcdef0123456789abcdef";
};

TEST_F(ArcadeCoinRuntimeServiceTest, TenSkinTokensBuyACoin) {
    bool isShort = false;
    inventory->SetItem(token, 19);
    EXPECT_TRUE(coins.TryPurchaseCoinWithSkinTokens(isShort));
    EXPECT_FALSE(coins.TryPurchaseCoinWithSkinTokens(isShort));
    EXPECT_TRUE(isShort);
    EXPECT_EQ(inventory->SkinToken(), 9);
    EXPECT_EQ(inventory->ArcadeCoin(), 4);
    coins.TryChangeCoinCount(1);
    EXPECT_FALSE(coins.TryPurchaseCoinWithSkinTokens(isShort));
    EXPECT_FALSE(isShort) << "there is no room for one";
}

// However often an offer is taken up again, and wherever it was cut short before.
TEST_F(ArcadeCoinRuntimeServiceTest, AnOfferGivesItsCoinOnce) {
    auto plan = coins.TryCapturePreparedArcadeCoinOfferReward().value();
    bool isChanged = false;
    for (const std::string& id : {std::string("mine"), std::string()})
        EXPECT_FALSE(coins.TryApplyPreparedArcadeCoinOfferReward(plan, id, true, isChanged));
    for (bool isFirst : {true, false}) {
        EXPECT_TRUE(coins.TryApplyPreparedArcadeCoinOfferReward(plan, claim, true, isChanged));
        EXPECT_EQ(isChanged, isFirst);
    }
    coins.StageClearArcadeCoinOfferRewardReceipts(claim, false, true);
    arcade->ArcadeADCount = plan.AllowanceBase;
    EXPECT_TRUE(coins.TryApplyPreparedArcadeCoinOfferReward(plan, claim, true, isChanged));
    EXPECT_FALSE(isChanged);
    EXPECT_EQ(inventory->ArcadeCoin(), 4);
    EXPECT_EQ(coins.GetArcadeOfferCountForRewardContext(), 4);
    EXPECT_EQ(game->arcadeCoinTime, plan.TimeTarget);

    const std::string other(32, 'e');
    EXPECT_FALSE(coins.TryApplyPreparedArcadeCoinOfferReward({1, 2, plan.TimeBase, plan.TimeTarget, 4, 3}, other, true,
                                                             isChanged))
        << "things have changed";

    EXPECT_TRUE(coins.ArcadeCoinOfferReward({.expectedOfferCount = 4, .rewardClaimId = other}).coinChanged);
    for (int again = 0; again < 2; ++again) {
        auto result = coins.ArcadeCoinOfferReward(
            {.expectedOfferCount = 4, .recoveringAfterRestart = true, .rewardClaimId = other});
        EXPECT_TRUE(result.isDone && !result.coinChanged);
    }
    EXPECT_EQ(inventory->ArcadeCoin(), 5);
    EXPECT_EQ(Store::GetInt("ArcadeADCount"), 3);
    auto full = coins.ArcadeCoinOfferReward({});
    EXPECT_TRUE(full.isDone && !full.coinChanged && coins.GetArcadeOfferCountForRewardContext() == 3)
        << "a full purse uses up no offer";
}

TEST_F(ArcadeCoinRuntimeServiceTest, ACoinGoesBackWithAllThatItCameWith) {
    const DateTime time = game->arcadeCoinTime;
    auto reward = [&] {
        Store::Transaction whole;
        EXPECT_TRUE(coins.ArcadeCoinOfferReward({.rewardClaimId = claim}).coinChanged);
        throw Error("the rest could not be stored");
    };
    EXPECT_THROW(reward(), Error);
    coins.SynchronizeArcadeCoinRecharge();
    EXPECT_EQ(inventory->ArcadeCoin(), 3);
    EXPECT_EQ(game->arcadeCoinTime, time);
    EXPECT_EQ(coins.GetArcadeOfferCountForRewardContext(), 5);
    EXPECT_FALSE(coins.HasGrantedArcadeCoinOfferRewardClaim(claim));
}

}  // namespace
