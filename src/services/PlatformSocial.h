#pragma once

#include <functional>
#include <string>

#include "engine/Event.h"
#include "engine/Records.h"

// The player's account at the games service.
// STAND-IN: has no more than others call so far; one attempt at a time and deadlines are missing.
class PlatformSocial {
public:
    static bool IsAuthenticated();
    static std::string UserId();  // empty while signed out, as the name
    static std::string UserName();
    static void Authenticate(bool interactive, std::function<void(bool success, const std::string& status)> callback);

    static void RefreshUserIdentity();  // looks whether another player is signed in now
    static inline Event<const std::string&, const std::string&> UserIdChanged;  // the player before, and the one now; "" for none
};

// What the games service calls a medal or a board of ours.
struct GamesId {
    FIELD(std::string, id);
    static std::string Of(std::string_view name);
};

// STAND-IN: the embedded games service needs no activation.
class GamesServiceAuthHelper {
public:
    static void EnsureActivated() {}
};
