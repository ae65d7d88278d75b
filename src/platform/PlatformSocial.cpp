#include "platform/PlatformSocial.h"

#include "engine/Component.h"
#include "engine/Engine.h"
#include "engine/Within.h"
#include "engine/platform/Platform.h"
#include "framework/CodeStyleGuide.h"
#include "framework/LinkData.h"
#include "framework/Logger.h"

constexpr double attemptTime = 8;    // s, of one sign-in
constexpr double exchangeTime = 20;  // s, until the cloud knows the player
constexpr double lookTime = 1;       // s, between two looks at who is signed in

static std::string knownUserId;
static std::optional<CancellationSource> account{std::in_place};

bool PlatformSocial::IsAuthenticated() { return Platform::games && Platform::games->IsSignedIn(); }
std::string PlatformSocial::UserId() { return IsAuthenticated() ? Platform::games->PlayerId() : ""; }
std::string PlatformSocial::UserName() { return IsAuthenticated() ? Platform::games->PlayerName() : ""; }
CancellationToken PlatformSocial::Account() { return account->Token(); }

std::string GamesId::Of(std::string_view name) {
    const GamesId* known = FindRecord<GamesId>(name);
    return known ? known->id : std::string(name);
}

// ---- Signing in ----

static Task<SignInStatus> attempt;
static bool mayAskPlayer = false;  // somebody came during a silent attempt who may

static Task<SignInStatus> Attempt(bool interactive) {
    SignInStatus status = SignInStatus::InternalError;
    try {
        if (Platform::games)
            status = co_await Within(attemptTime, interactive ? Platform::games->SignIn() : Platform::games->SignInSilently(), PlatformSocial::Account());
    } catch (const std::exception& error) {
        if (!PlatformSocial::IsAuthenticated()) Logger::Warning(std::string("The sign-in failed: ") + error.what(), "Games");
    }
    co_return PlatformSocial::IsAuthenticated() ? SignInStatus::Success : status;  // whatever the answer was
}

static Task<SignInStatus> SignIn(bool interactive) {
    SignInStatus status = co_await Attempt(interactive);
    if (status != SignInStatus::Success && !interactive && mayAskPlayer) status = co_await Attempt(true);
    PlatformSocial::RefreshUserIdentity();
    co_return status;
}

static Task<> Tell(std::function<void(bool, const std::string&)> callback, Task<SignInStatus> signIn) {
    const SignInStatus status = co_await signIn;
    callback(status == SignInStatus::Success, std::string(Name(status)));
}

void PlatformSocial::Authenticate(bool interactive, std::function<void(bool, const std::string&)> callback) {
    if (IsAuthenticated()) {
        RefreshUserIdentity();
        return callback(true, std::string(Name(SignInStatus::Success)));
    }
    if (IsAuthenticationInProgress()) {
        mayAskPlayer |= interactive;
    } else {
        mayAskPlayer = false;
        attempt = SignIn(interactive);
    }
    Tell(std::move(callback), attempt).Forget();
}

bool PlatformSocial::IsAuthenticationInProgress() { return attempt && !attempt.IsCompleted(); }

// ---- The cloud's session ----

static Task<> exchange;
static std::string cloudUserId;  // of the player who is signed in now

static Task<> SignInToCloud(CancellationToken player) {
    if (!Platform::cloud->IsReady()) co_await Platform::cloud->Prepare();
    const std::string code = co_await Platform::games->ServerAccessCode(RecordOf<LinkData>("CloudClient").address);
    player.ThrowIfCancelled();
    if (code.empty()) throw Error("the games service gives no access to the cloud");
    const std::string userId = co_await Platform::cloud->SignIn(code);
    player.ThrowIfCancelled();
    if (userId.empty()) throw Error("the cloud doesn't know the player");
    cloudUserId = userId;
}

// An answer that came late can have signed a former player in again.
bool PlatformSocial::IsCloudAuthenticated() { return Platform::cloud && !cloudUserId.empty() && Platform::cloud->UserId() == cloudUserId; }

Task<> PlatformSocial::AuthenticateCloudWithPlatform() {
    RefreshUserIdentity();
    if (UserId().empty()) throw Error("A platform account must be authenticated first.");
    if (!Platform::cloud) throw Error("there is no cloud");
    if (IsCloudAuthenticated()) co_return;
    if (!exchange || exchange.IsCompleted()) exchange = Within(exchangeTime, SignInToCloud(Account()), Account());
    co_await exchange;
}

// ---- Who is signed in ----

void PlatformSocial::RefreshUserIdentity() {
    const std::string userId = UserId();
    if (userId == knownUserId) return;
    const std::string previous = std::exchange(knownUserId, userId);
    cloudUserId.clear();
    exchange = {};
    account->Cancel();
    account.emplace();
    UserIdChanged.RaiseGuarded(previous, userId);
}

// Players also come and go without the game.
class PlatformSocialAuthLifecycle : public Component {
public:
    void OnEnabled() override { Start(Look()); }

private:
    Routine Look() {
        for (;; co_await RealSeconds(lookTime))
            CodeStyleGuide::CodeQuality::SafeExecute(&PlatformSocial::RefreshUserIdentity, "PlatformSocial", "RefreshUserIdentity");
    }
};
COMPONENT(PlatformSocialAuthLifecycle);

static const AtStart reset(AtStart::ResetStatics, [] {
    attempt = {};
    exchange = {};
    knownUserId.clear();
    cloudUserId.clear();
    mayAskPlayer = false;
    account->Cancel();
    account.emplace();
    PlatformSocial::UserIdChanged.Clear();
});
