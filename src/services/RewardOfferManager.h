#pragma once

#include <functional>

#include "composition/Managers.h"
#include "engine/DateTime.h"
#include "engine/Enum.h"

ENUM(RewardOfferType,
    CandleRevive, BonfireSummon, ShamanAltarAcquire, Artifact, PurchaseCandle, PurchaseGold, PurchaseBuff, StoreReset,
    StoreGetItem, GetExp, Revive, DailyReward, CandleReward, ArcadeCoin, GoldenGhoulStatue, Total);

struct RewardAdClaimContext;

// What the player may have for nothing. Some of it comes again after some hours, by the trusted clock. A button shows TimeTo;
// pressed, it asks Problem, then for the gift itself, which is a line of RewardOfferGrants and given by Give:
//
//     if (!services.RewardOffers->Problem(RewardOfferType::GetExp)) RewardOfferGrants::GetExpReward();
//     Give(RewardOfferType::GetExp, [&] { AddPieces(hero, 4); });
//
// STAND-IN: what was granted is no claim that outlives a change of the device.
class RewardOfferManager : public Singleton<RewardOfferManager> {
public:
    bool IsReady(RewardOfferType type) const;              // also while the time isn't trusted: then the device's counts
    std::string TimeTo(RewardOfferType type) const;        // "1:59:03"; empty once it is ready
    const char* Problem(RewardOfferType type) const;       // why it isn't to be had just now. Null: it is. He is told, unless he must only wait
    float HoursBetween(RewardOfferType type) const;
    bool Give(RewardOfferType type, const std::function<void()>& give);  // the gift and the hour of the next one, or neither

    static bool CanRecoverAfterRestart(RewardOfferType type);     // it is stored as a claim until it is handed over
    static bool HasHad(const RewardAdClaimContext& claim);        // the player's progress contains it already
};
