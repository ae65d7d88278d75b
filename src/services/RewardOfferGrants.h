#pragma once

#include "composition/Managers.h"

// Grants what a reward offer promises, once.
// STAND-IN: has no more than others call so far.
class RewardOfferGrants : public Singleton<RewardOfferGrants> {
public:
    static void ReviveReward();                      // he gets up where he fell
    static void CandleReviveReward();                // his run goes on at its last fire
    static void ArcadeCoinReward();                  // one of those of the day
    static void BonfireSummonReward();               // a hero comes to the fire
    static void GetExpReward();                      // pieces for the hero who is looked at
    static void GoldenGhoulStatueReward();           // he comes more often, as long as this scene lasts
    static void ArtifactReward();                    // the one that is being made is ready
    static void ShamanAltarAcquireReward();          // a relic that he hasn't
    static void StoreGetItemReward();                // the monster scholar's gift
    static void StoreResetReward();                  // his shelf is filled anew
};
