#pragma once

#include <functional>

#include "engine/DateTime.h"
#include "engine/Enum.h"
#include "framework/Managers.h"

ENUM(RewardOfferType,
    CandleRevive, BonfireSummon, ShamanAltarAcquire, Artifact, PurchaseCandle, PurchaseGold, PurchaseBuff, StoreReset,
    StoreGetItem, GetExp, Revive, DailyReward, CandleReward, ArcadeCoin, GoldenGhoulStatue, Total);

struct RewardAdClaimContext;

// What the player may have for nothing. Some of it comes again after some hours, by the trusted clock: a button shows TimeTo,
// and asks for the Problem when it is pressed. How he gets it then depends on what it is worth. The chest's gifts, the day's and
// the arcade's coin are stored as a claim before they are handed over, and are his whatever happens:
//
//     void Take() { if (services.RewardOffers->ShowReward(RewardOfferType::PurchaseGold, [this] { Take(); })) ... }
//
// All others are a line of RewardOfferGrants. Those of them that come again are given together with the hour of the next one:
//
//     if (!services.RewardOffers->Problem(RewardOfferType::GetExp)) RewardOfferGrants::GetExpReward();
//     Give(RewardOfferType::GetExp, [&] { AddPieces(hero, 4); });
class RewardOfferManager : public Singleton<RewardOfferManager> {
public:
    void OnFirstFrame() override;

    bool IsReady(RewardOfferType type) const;              // also while the time isn't trusted: then the device's counts
    std::string TimeTo(RewardOfferType type) const;        // "1:59:03"; empty once it is ready
    const char* Problem(RewardOfferType type) const;       // why it isn't to be had just now. Null: it is. He is told, unless he must only wait
    float HoursBetween(RewardOfferType type) const;
    bool Give(RewardOfferType type, const std::function<void()>& give);  // the gift and the hour of the next one, or neither
    static void RemindOfAll();                             // that he waits for, and wants to be reminded of

    // ---- Gifts that are claims until they are handed over ----
    static bool CanRecoverAfterRestart(RewardOfferType type);
    bool ShowReward(RewardOfferType type, const std::function<void()>& again);  // he has it. Else he is told, or signed in and served `again`
    enum class Recovery { Nothing, HandedOver, Waits };
    static Recovery TryRecoverDurableRewardClaim();         // of what waits for him. Nothing: also if it was none of his any more
    static bool HasHad(const RewardAdClaimContext& claim);  // the player's progress contains it already
    static void CoolDown(const RewardAdClaimContext& claim);  // from when he earned it
    static void Remind(const RewardAdClaimContext& claim);

private:
    Routine RecoverDurableRewardWhenReady();
    const char* Request(RewardOfferType type, const std::function<void()>& again);
};
