#include <gtest/gtest.h>

#include "engine/Store.h"
#include "flow/GameManager.h"
#include "services/RewardOfferClaims.h"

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
