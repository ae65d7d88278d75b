#include "services/PlatformSocial.h"

#include "engine/Engine.h"
#include "engine/services/Platform.h"

using Callback = std::function<void(bool, const std::string&)>;

static Task<> SignIn(bool interactive, Callback callback) {
    SignInStatus status = SignInStatus::InternalError;
    if (Platform::games)
        status = co_await (interactive ? Platform::games->SignIn() : Platform::games->SignInSilently());
    PlatformSocial::RefreshUserIdentity();
    callback(status == SignInStatus::Success, std::string(Name(status)));
}

bool PlatformSocial::IsAuthenticated() { return Platform::games && Platform::games->IsSignedIn(); }
std::string PlatformSocial::UserId() { return IsAuthenticated() ? Platform::games->PlayerId() : ""; }
std::string PlatformSocial::UserName() { return IsAuthenticated() ? Platform::games->PlayerName() : ""; }

void PlatformSocial::Authenticate(bool interactive, Callback callback) {
    SignIn(interactive, std::move(callback)).Forget();
}

std::string GamesId::Of(std::string_view name) {
    const GamesId* known = FindRecord<GamesId>(name);
    return known ? known->id : std::string(name);
}

static std::string knownUserId;

void PlatformSocial::RefreshUserIdentity() {
    std::string userId = UserId();
    if (userId == knownUserId) return;
    const std::string previous = std::exchange(knownUserId, userId);
    UserIdChanged.RaiseGuarded(previous, userId);
}

static const AtStart reset(AtStart::ResetStatics, [] {
    knownUserId.clear();
    PlatformSocial::UserIdChanged.Clear();
});
