#pragma once

#include <functional>
#include <string>

#include "engine/Cancellation.h"
#include "engine/Event.h"
#include "engine/Records.h"
#include "engine/Task.h"

// The player's account at the games service, and his session in the cloud.
class PlatformSocial {
public:
    static bool IsAuthenticated();
    static std::string UserId();  // empty while signed out, as the name
    static std::string UserName();

    // There is one attempt at a time, and it ends in time. Who asks meanwhile gets the same answer; if he may ask the
    // player and the silent attempt fails, the player is asked.
    static void Authenticate(bool interactive, std::function<void(bool success, const std::string& status)> callback);
    static bool IsAuthenticationInProgress();

    static void RefreshUserIdentity();  // looks whether another player is signed in now
    static inline Event<const std::string&, const std::string&> UserIdChanged;  // the player before, and the one now; "" for none
    static CancellationToken Account();  // cancelled when another player is signed in: for work that belongs to this one

    // Signs the same player in to the cloud, unless he is. Fails with the reason, and is cancelled with his account.
    static Task<> AuthenticateCloudWithPlatform();
    static bool IsCloudAuthenticated();
};

// What the games service calls a medal or a board of ours.
struct GamesId {
    FIELD(std::string, id);
    static std::string Of(std::string_view name);
};
