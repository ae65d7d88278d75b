#include "meta/RewardOfferGrants.h"

#include "data/ItemTypes.h"
#include "enemies/Enemy_GoldenGhoul.h"
#include "enemies/GoldenGhoulStatueBehvaiour.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "framework/Logger.h"
#include "meta/AchieveManager.h"
#include "meta/AlterBook.h"
#include "meta/ArcadeCoinRuntimeService.h"
#include "meta/ArtifactManager.h"
#include "meta/Buy.h"
#include "meta/DailyWeekRewardManager.h"
#include "meta/MonsterShopManager.h"
#include "meta/PlayerSelect.h"
#include "meta/RewardOfferClaims.h"
#include "meta/RewardOfferManager.h"
#include "meta/TreasureManager.h"
#include "platform/Analytics.h"
#include "platform/Manager.h"
#include "platform/ProgressionFunnel.h"
#include "ui/EndPanel.h"
#include "ui/RevivePanel.h"
#include "ui/UIManager.h"
#include "world/CampFire.h"
#include "world/Chest.h"

void RewardOfferGrants::ReviveReward() {
    RevivePanel& offer = services.Ui->Get<RevivePanel>();
    if (!offer.IsAsking()) return;
    ProgressionFunnel::RecordCurrent("revive_ad_reward_received");
    offer.Accept("AdReward");
}

void RewardOfferGrants::CandleReviveReward() { services.Ui->Get<EndPanel>().lost->Grant(PaperAnswer::Fire); }
void RewardOfferGrants::BonfireSummonReward() { services.PlayerSelection->RewardPlayerGachaAD(); }
void RewardOfferGrants::GetExpReward() { services.PlayerSelection->PlayerPurchaseExpReward(); }
void RewardOfferGrants::ArtifactReward() { services.Artifacts->RewardArtfactAD(); }
void RewardOfferGrants::ShamanAltarAcquireReward() { services.AlterBook->RewardGetNewAlterAD(); }
void RewardOfferGrants::StoreGetItemReward() { services.MonsterShop->RewardItemAD(); }
void RewardOfferGrants::StoreResetReward() { services.MonsterShop->ResetStore(); }
void RewardOfferGrants::CandleReward() { CampFire::Take(CandleCard::Both); }

void RewardOfferGrants::GoldenGhoulStatueReward() {
    constexpr int rooms = 34;                        // as if he hadn't been seen for so long
    services.Game->OnGoldenGhoulStatue(true);
    if (services.Statue) services.Statue->ChangeState();
    Enemy_GoldenGhoul::floorCount = rooms;
}

// ---- Gifts that are claims until they are handed over ----

using Claim = RewardAdClaimContext;

// Another version may have left the amount open: then the chest's counts.
static int AmountOf(const Claim& claim, int ofChest) { return claim.rewardAmount > 0 ? claim.rewardAmount : ofChest; }

static void Hourglasses(const Claim& claim) {
    if (!claim.WasGiven(RewardStepPrimary)) GiveForGood(ItemType::Hourglass, AmountOf(claim, TreasureManager::HourglassReward()));
}
static void GoldPieces(const Claim& claim) {
    if (!claim.WasGiven(RewardStepGold)) GiveForGood(ItemType::Gold, AmountOf(claim, TreasureManager::GoldReward()));
}
static void GoldCount(const Claim& claim) {
    if (!claim.WasGiven(RewardStepAchievement)) services.Achievements->AchieveCountAdd(Achieve::GetGold, AmountOf(claim, TreasureManager::GoldReward()));
}
static void TreasureBuff(const Claim& claim) {
    if (!claim.WasGiven(RewardStepAuxiliaryTime)) services.Treasures->GrantTreasureBuff();
}
static void ChestPoint(const Claim& claim) {
    if (!claim.WasGiven(RewardStepChest)) services.Treasures->AddTreasureChestExperience();
}

static void DailyItems(const Claim& claim) {
    for (auto& [item, count] : services.DailyWeekReward->OfChoice(DailyWeekRewardManager::both))
        if (!claim.WasGiven(item == ItemType::SkinToken ? RewardStepPrimary : RewardStepSecondary)) GiveForGood(item, count);
}
static void DayMark(const Claim& claim) { GameManager::dailyRewardDate = *claim.Day(); }

// Another version may have given the coin and nothing else: then the rest follows as it was planned.
static void ArcadeCoin(const Claim& claim) {
    ArcadeCoinRuntimeService coins;
    if (coins.HasGrantedArcadeCoinOfferRewardClaim(claim.claimId)) return;
    const bool isOfToday = *claim.Day() == services.ServerTime->ServerTimeUtcNow().Date();
    bool isGiven = false;
    if (coins.HasArcadeCoinOfferRewardInventoryReceipt(claim.claimId)) {
        const ArcadeCoinRewardPlan plan{claim.primaryBase, claim.primaryTarget, DateTime::Parse(claim.auxiliaryTimeBase).value_or(DateTime()),
                                        DateTime::Parse(claim.auxiliaryTimeTarget).value_or(DateTime()), claim.arcadeAdCountBase, claim.arcadeAdCountTarget};
        bool isNew = false;
        isGiven = coins.TryApplyPreparedArcadeCoinOfferReward(plan, claim.claimId, isOfToday && plan.AllowanceBase > 0, isNew);
    } else {
        const bool isOffered = isOfToday && services.Arcade->ArcadeADCount > 0;  // a record that was loaded since may have used up the day's
        isGiven = coins.ArcadeCoinOfferReward({.rewardClaimId = claim.claimId, .consumeCurrentDayAllowance = isOffered}).isDone;
    }
    if (!isGiven) throw Error("no coin can be given now");
}

struct Gift {
    RewardOfferType type;
    std::vector<void (*)(const Claim& claim)> parts;
};

static const Gift& GiftOf(const Claim& claim) {
    using enum RewardOfferType;
    constexpr auto CoolDown = &RewardOfferManager::CoolDown;
    static const Gift gifts[] = {
        {PurchaseCandle, {&Hourglasses, &ChestPoint, CoolDown}},
        {PurchaseGold, {&GoldPieces, &GoldCount, &ChestPoint, CoolDown}},
        {PurchaseBuff, {&TreasureBuff, &ChestPoint, CoolDown}},
        {DailyReward, {&DailyItems, &DayMark}},
        {RewardOfferType::ArcadeCoin, {&::ArcadeCoin}}};
    return *std::ranges::find(gifts, *Parse<RewardOfferType>(claim.rewardType), &Gift::type);
}

bool RewardOfferGrants::Deliver(const Claim& claim) {
    try {
        Store::Transaction whole;
        for (auto part : GiftOf(claim).parts) part(claim);
        RewardOfferClaims::End(claim);
    } catch (const std::exception& error) {  // nothing was given, and the claim waits
        Logger::Warning("[ADS] Reward grant failed safely: " + claim.rewardType + ", " + error.what());
        return false;
    }
    services.Analytics->RewardAdWatched("RewardedVideo", claim.rewardType);
    RewardOfferManager::Remind(claim);
    for (auto& chest : Objects::All<Chest>()) chest->ChestSetting();
    return true;
}
