#include "meta/ArcadeCoinRuntimeService.h"

#include "data/ItemTypes.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "framework/Logger.h"
#include "meta/InventoryManager.h"
#include "platform/Manager.h"

static Saved<std::string> finalReceipt{"LastGrantedArcadeRewardOfferClaim_v1"}, inventoryReceipt{"LastGrantedArcadeRewardOfferInventoryStep_v1"};

static bool IsClaimId(const std::string& id) {
    return id.size() == 32 && id.find_first_not_of("0123456789abcdefABCDEF") == id.npos;
}

// ---- Where the coins are kept ----

int ArcadeCoinRuntimeService::CoinCount() const { return services.Inventory->ArcadeCoin(); }
int ArcadeCoinRuntimeService::Capacity() const { return ArcadeManager::arcadeCoinMaxCount; }
int ArcadeCoinRuntimeService::OfferAllowance() const { return services.Arcade->ArcadeADCount; }
DateTime ArcadeCoinRuntimeService::FullChargeTime() const { return services.Game->arcadeCoinTime; }
void ArcadeCoinRuntimeService::FullChargeTime(DateTime time) { services.Game->arcadeCoinTime = time; }
void ArcadeCoinRuntimeService::AddCoins(int delta) {
    services.Inventory->AddItem(InventoryItemType::ArcadeCoin, delta);
}

std::optional<DateTime> ArcadeCoinRuntimeService::TryGetTrustedTime() const {
    DateTime now;
    if (!services.ServerTime->TryGetTrustedServerTime(now)) return std::nullopt;
    return now;
}

void ArcadeCoinRuntimeService::RequestTrustedTime() {
    services.ServerTime->RequestTrustedServerTime();
}

bool ArcadeCoinRuntimeService::Durably(const std::function<void()>& change) {
    try {
        Store::Transaction whole;
        change();
    } catch (const std::exception& error) {
        Logger::Error(std::string("[ArcadeReward] ") + error.what());
        return false;
    }
    return true;
}

// ---- Skin tokens ----

bool ArcadeCoinRuntimeService::TryPurchaseCoinWithSkinTokens(bool& insufficientTokens) {
    insufficientTokens = false;
    if (!economy.TrySynchronize() || CoinCount() >= Capacity()) return false;
    insufficientTokens = services.Inventory->SkinToken() < ArcadeCoinRules::SkinTokenPurchasePrice;
    if (insufficientTokens) return false;
    bool isBought = false;
    return Durably([&] {
        isBought = economy.TryChangeCoins(1);
        if (isBought)
            services.Inventory->AddItem(InventoryItemType::SkinToken, -ArcadeCoinRules::SkinTokenPurchasePrice);
    }) && isBought;
}

// ---- Offers ----

bool ArcadeCoinRuntimeService::IsArcadeCoinInventoryFullForReward() const {
    return CoinCount() >= Capacity();
}

int ArcadeCoinRuntimeService::GetArcadeOfferCountForRewardContext() const {
    return OfferAllowance();
}

ArcadeCoinRuntimeService::OfferResult ArcadeCoinRuntimeService::ArcadeCoinOfferReward(const OfferReward& reward) {
    if (!economy.TrySynchronize()) return {};
    const bool consumes = reward.consumeCurrentDayAllowance;
    if (consumes && reward.expectedOfferCount > 0 && OfferAllowance() != reward.expectedOfferCount)
        return {.isDone = OfferAllowance() < reward.expectedOfferCount};  // it was given before
    if (consumes && OfferAllowance() == 0) return {};

    const bool hasClaim = IsClaimId(reward.rewardClaimId);
    const bool isGranted =
        reward.recoveringAfterRestart && hasClaim && HasGrantedArcadeCoinOfferRewardClaim(reward.rewardClaimId);
    if (!isGranted && CoinCount() >= Capacity()) return {.isDone = true};  // nothing to give, and nothing is used up
    const bool isStored = Durably([&] {
        if (!isGranted && !economy.TryChangeCoins(1)) throw Error("the coins changed meanwhile");
        if (!isGranted && hasClaim) finalReceipt = reward.rewardClaimId;
        if (consumes) --services.Arcade->ArcadeADCount;
    });
    return {.isDone = isStored, .coinChanged = isStored && !isGranted, .refreshPresentation = isStored};
}

bool ArcadeCoinRuntimeService::TryApplyPreparedArcadeCoinOfferReward(const ArcadeCoinRewardPlan& plan,
                                                                     const std::string& claimId,
                                                                     bool consumeCurrentDayAllowance,
                                                                     bool& coinChanged) {
    coinChanged = false;
    const bool isPlan = IsClaimId(claimId) && plan.CoinBase >= 0 && plan.CoinTarget == plan.CoinBase + 1 &&
                        plan.CoinTarget <= Capacity() && plan.AllowanceBase >= 0 &&
                        plan.AllowanceTarget == std::max(0, plan.AllowanceBase - 1) &&
                        (plan.AllowanceBase > 0 || !consumeCurrentDayAllowance);
    if (!isPlan) return false;
    if (HasGrantedArcadeCoinOfferRewardClaim(claimId)) return true;

    // What an older save holds may stand between the two: the coin is there, and the rest is not.
    const bool hasCoin = HasArcadeCoinOfferRewardInventoryReceipt(claimId);
    const DateTime time = FullChargeTime().ToUtc();
    const bool isTimeKnown = time == plan.TimeBase.ToUtc() || time == plan.TimeTarget.ToUtc();
    const bool isAllowanceKnown = !consumeCurrentDayAllowance || OfferAllowance() == plan.AllowanceBase ||
                                  OfferAllowance() == plan.AllowanceTarget;
    const bool isCountKnown = CoinCount() == plan.CoinBase || CoinCount() == plan.CoinTarget;
    if (!hasCoin && !(isTimeKnown && isAllowanceKnown && isCountKnown)) return false;

    const bool changesCoin = !hasCoin && CoinCount() == plan.CoinBase;
    const bool isStored = Durably([&] {
        if (!services.Inventory->TrySetItemDurably(InventoryItemType::ArcadeCoin, plan.CoinTarget, inventoryReceipt.Key(),
                                                   claimId))
            throw Error("the coin could not be stored");
        if (isTimeKnown) FullChargeTime(plan.TimeTarget);
        if (consumeCurrentDayAllowance && isAllowanceKnown) services.Arcade->ArcadeADCount = plan.AllowanceTarget;
        finalReceipt = claimId;
    });
    coinChanged = isStored && changesCoin;
    return isStored;
}

static bool Holds(const std::string& receipt, const std::string& claimId) { return !claimId.empty() && receipt == claimId; }

bool ArcadeCoinRuntimeService::HasGrantedArcadeCoinOfferRewardClaim(const std::string& claimId) const {
    return Holds(finalReceipt, claimId);
}
bool ArcadeCoinRuntimeService::HasArcadeCoinOfferRewardInventoryReceipt(const std::string& claimId) const {
    return Holds(inventoryReceipt, claimId);
}

void ArcadeCoinRuntimeService::StageClearArcadeCoinOfferRewardReceipts(const std::string& claimId,
                                                                       bool clearInventoryReceipt,
                                                                       bool clearFinalReceipt) {
    if (clearInventoryReceipt && Holds(inventoryReceipt, claimId)) inventoryReceipt.Forget();
    if (clearFinalReceipt && Holds(finalReceipt, claimId)) finalReceipt.Forget();
}
