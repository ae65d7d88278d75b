#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/DateTime.h"

// What other versions of the game hand over one by one, and note each.
enum RewardStep { RewardStepPrimary = 1, RewardStepSecondary = 2, RewardStepGold = 16, RewardStepAchievement = 32, RewardStepChest = 64, RewardStepAuxiliaryTime = 128 };

// A gift that the player has earned, as it is stored until it is handed over. What other versions of the game count in it,
// this one writes as they begin: it adds the gift to what he has at that moment.
struct RewardAdClaimContext {
    int version = 3, requestToken = 0;
    std::string rewardType, claimId;           // RewardOfferType
    std::string earnedAtUtc, claimDate;        // the second is a day, for what is there each day
    std::string accountScopeId;                // whose it is: "account:4711", or "guest:" and the device's id
    int requestSessionGeneration = 0, requestEconomyInstallGeneration = 0;
    std::string requestRuntimeInstanceId;
    std::uint64_t sceneHandle = 0, playerEntityId = 0;
    int arcadeCoinAtRequest = 0, arcadeAdCountAtRequest = 0;
    int requiredSteps = 0, appliedSteps = 0;   // RewardStep, as bits
    int rewardAmount = 0;                      // pieces of gold, hourglasses
    int primaryBase = -1, primaryTarget = -1, secondaryBase = -1, secondaryTarget = -1;
    int checkpointPrimaryBase = -1, checkpointPrimaryTarget = -1, checkpointSecondaryBase = -1, checkpointSecondaryTarget = -1;
    int goldBase = -1, goldTarget = -1, checkpointGoldBase = -1, checkpointGoldTarget = -1;
    int achievementBase = -1, achievementTarget = -1;
    int chestLevelBase = -1, chestLevelTarget = -1, chestExperienceBase = -1, chestExperienceTarget = -1;
    int arcadeAdCountBase = -1, arcadeAdCountTarget = -1;
    std::string cooldownBase, cooldownTarget, auxiliaryTimeBase, auxiliaryTimeTarget;
    bool forceEconomyRebase = false;           // a record was installed since, and what was handed over of it is gone

    std::optional<DateTime> Day() const;       // claimDate
    bool WasGiven(RewardStep step) const;
};

// The gifts that were earned and aren't handed over yet, since the game ended meanwhile or nothing could be stored. Each waits
// until its player is back and his own progress lies on this device; those of others are not in his way.
class RewardOfferClaims {
public:
    static std::optional<RewardAdClaimContext> Of(const std::string& scope);
    static void Add(const RewardAdClaimContext& claim);  // is on the disk then, or throws
    static void End(const RewardAdClaimContext& claim);  // in the transaction that hands it over

    // ---- In the transaction that changes whose progress lies on this device ----
    static void FollowGuestToAccount(const std::string& guestScope, const std::string& accountScope);  // he has signed in: his claims go along
    static void MergeAfterCloudInstall(const std::string& accountScope);  // what the loaded progress already contains isn't given again
};
