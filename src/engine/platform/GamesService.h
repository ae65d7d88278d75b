#pragma once

#include "engine/Enum.h"
#include "engine/platform/PlatformService.h"

class Nodes;

ENUM(SignInStatus, Success, InternalError, Canceled);
enum class Leads { Highest, Lowest };            // points, or a time in ms

struct AchievementProgress {
    std::string id;
    double percent = 0;
};

// Where the player has a name, achievements and places in leaderboards.
class GamesService : public PlatformService {
public:
    GamesService() : PlatformService("GamesService") {}
    virtual bool IsSignedIn() const = 0;
    virtual std::string PlayerId() const = 0;    // empty while signed out, as the name
    virtual std::string PlayerName() const = 0;
    virtual Task<SignInStatus> SignInSilently() = 0;
    virtual Task<SignInStatus> SignIn() = 0;     // may ask the player
    virtual Task<std::string> ServerAccessCode(std::string clientId) = 0;  // good for one sign-in to the cloud

    virtual Task<std::vector<AchievementProgress>> LoadAchievements() = 0;
    virtual Task<bool> ReportAchievement(std::string id, double percent) = 0;
    virtual Task<bool> ReportScore(std::string leaderboard, std::int64_t score, Leads leads) = 0;
    virtual void ShowLeaderboard(const std::string& leaderboard, Leads leads) = 0;

    // Lets in whoever uses the device; scripts and tests change him. Leaderboards open as a page in the browser.
    static constexpr const char* anyone = "Player";
    static inline std::string localPlayer = anyone;  // empty: has signed out, and must sign in himself
    static std::shared_ptr<GamesService> Embedded(std::shared_ptr<Nodes> nodes, const std::string& folder);
};
