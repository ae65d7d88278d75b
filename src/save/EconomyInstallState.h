#pragma once

#include "engine/Saved.h"
#include "save/SaveRecord.h"

// Whose progress lies on this device: a guest's, or that of an account. What belongs to another one, such as a gift that he
// asked for, waits until his own is here again:
//
//     claim.accountScopeId = EconomyInstallState::CurrentScope();
//     ...
//     if (claim.accountScopeId != EconomyInstallState::CurrentScope() || !EconomyInstallState::IsScopeInstalled(claim.accountScopeId)) return;
class EconomyInstallState {
public:
    static std::string CurrentScope();                      // of who plays now: "account:4711", or "guest:" and an id of the device
    static bool IsScopeInstalled(std::string_view scope);   // and nothing is on its way from the cloud
    static bool IsReady();                                  // somebody's whole progress lies here

    // What a guest has played is his who signs in first. Asked whenever that may have happened.
    static void Settle();

    // Puts the progress of who is signed in here, all of it or nothing.
    static void ApplySnapshot(const SaveRecord& record, const std::function<void()>& alongside);
    static bool IsInterrupted();                            // another version began to, and did not end

private:
    static inline Saved<std::string> InstalledScope{"InstalledRewardEconomyScope_v1"};  // "guest" or "account:4711"
    static inline Saved<std::string> guestId{"RewardAdGuestAccountScope_v1"};
};
