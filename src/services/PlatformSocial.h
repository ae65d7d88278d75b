#pragma once

#include <functional>
#include <string>

// The player's account at the games service.
// STAND-IN: has no more than others call so far; one attempt at a time, deadlines and changes of the player are missing.
class PlatformSocial {
public:
    static bool IsAuthenticated();
    static std::string UserId();  // empty while signed out
    static void Authenticate(bool interactive, std::function<void(bool success, const std::string& status)> callback);
};

// STAND-IN: the embedded games service needs no activation.
class GamesServiceAuthHelper {
public:
    static void EnsureActivated() {}
};
