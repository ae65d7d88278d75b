#pragma once

#include "data/ArcadeCoinEconomy.h"
#include "framework/Managers.h"

// The player's arcade coins: bought with skin tokens, spent at the machine, or the reward of an offer.
//
// The claim id of an offer, 32 hexadecimal digits, is kept with its coin in one transaction. So an offer that was cut
// short can be applied again, and gives its coin once.
class ArcadeCoinRuntimeService : public IArcadeCoinState {
public:
    // The trusted time, if there is one.
    std::optional<DateTime> SynchronizeArcadeCoinRecharge() { return economy.TrySynchronize(); }
    bool TryChangeCoinCount(int delta) { return economy.TryChangeCoins(delta); }
    bool TryPurchaseCoinWithSkinTokens(bool& insufficientTokens);

    // ---- Offers ----
    bool CanReceiveArcadeCoinReward() { return economy.CanReceiveOfferReward(); }
    bool IsArcadeCoinInventoryFullForReward() const;
    int GetArcadeOfferCountForRewardContext() const;  // left today

    struct OfferReward {
        int expectedOfferCount = 0;  // left when it was asked for; 0: unknown
        bool recoveringAfterRestart = false;
        std::string rewardClaimId = {};
        bool consumeCurrentDayAllowance = true;
    };
    struct OfferResult {
        bool isDone = false, coinChanged = false, refreshPresentation = false;
    };
    OfferResult ArcadeCoinOfferReward(const OfferReward& reward);

    // The same in two steps, for who notes the plan before he applies it.
    std::optional<ArcadeCoinRewardPlan> TryCapturePreparedArcadeCoinOfferReward() {
        return economy.TryCaptureOfferReward();
    }
    bool TryApplyPreparedArcadeCoinOfferReward(const ArcadeCoinRewardPlan& plan, const std::string& claimId,
                                               bool consumeCurrentDayAllowance, bool& coinChanged);
    bool HasGrantedArcadeCoinOfferRewardClaim(const std::string& claimId) const;
    bool HasArcadeCoinOfferRewardInventoryReceipt(const std::string& claimId) const;
    void StageClearArcadeCoinOfferRewardReceipts(const std::string& claimId, bool clearInventoryReceipt,
                                                 bool clearFinalReceipt);


private:
    int CoinCount() const override;
    int Capacity() const override;
    int OfferAllowance() const override;
    DateTime FullChargeTime() const override;
    void FullChargeTime(DateTime time) override;
    std::optional<DateTime> TryGetTrustedTime() const override;
    void RequestTrustedTime() override;
    void AddCoins(int delta) override;

    bool Durably(const std::function<void()>& change);  // all of it, or nothing

    ArcadeCoinEconomy economy{*this};
};
