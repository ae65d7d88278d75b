#pragma once

struct RewardAdClaimContext;

// Hands over what a reward offer promises.
class RewardOfferGrants {
public:
    static void CandleReviveReward();                // his run goes on at its last fire
    static void BonfireSummonReward();               // a hero comes to the fire
    static void ShamanAltarAcquireReward();          // a relic that he hasn't
    static void ArtifactReward();                    // the one that is being made is ready
    static void StoreResetReward();                  // the monster scholar fills his shelf anew
    static void StoreGetItemReward();                // and gives one away
    static void GetExpReward();                      // pieces for the hero who is looked at
    static void ReviveReward();                      // he gets up where he fell
    static void CandleReward();                      // both cards of a fire
    static void GoldenGhoulStatueReward();           // he comes more often, as long as this scene lasts

    // All others, and the end of their claim with them: all of it or nothing. False: it still waits.
    static bool Deliver(const RewardAdClaimContext& claim);
};
