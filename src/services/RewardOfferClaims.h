#pragma once

#include <string>

// Gifts that were asked for and not yet given.
// STAND-IN: has no more than others call so far.
class RewardOfferClaims {
public:
    // Both run inside the transaction that changes whose progress lies on this device. An error takes all of it back.
    static void FollowGuestToAccount(const std::string& /*guestScope*/, const std::string& /*accountScope*/) {}  // he has signed in: his claim goes along
    static void MergeAfterCloudInstall(const std::string& /*accountScope*/) {}  // drops a claim whose gift the loaded progress already has
};
