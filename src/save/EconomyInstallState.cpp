#include "save/EconomyInstallState.h"

#include "engine/NewId.h"
#include "framework/Logger.h"
#include "meta/RewardOfferClaims.h"
#include "save/CloudRecord.h"
#include "save/UserDataManager.h"

constexpr std::string_view guest = "guest", account = "account:", installing = "installing:";

std::string EconomyInstallState::CurrentScope() {
    if (const std::string id = CloudRecord::UserId(); !id.empty()) return std::string(account) + id;
    if (guestId->empty()) guestId = NewId();
    return std::string(guest) + ":" + guestId();
}

static std::string_view Installed(std::string_view scope) { return scope.starts_with("guest:") ? guest : scope; }

bool EconomyInstallState::IsScopeInstalled(std::string_view scope) {
    const bool isLoading = services.UserData && services.UserData->IsCloudLoadInProgress();
    return !isLoading && IsReady() && Installed(scope) == InstalledScope();
}

bool EconomyInstallState::IsReady() { return !InstalledScope->empty() && !InstalledScope->starts_with(installing); }

bool EconomyInstallState::IsInterrupted() { return InstalledScope() == std::string(installing) + CurrentScope(); }

void EconomyInstallState::Settle() {
    const std::string scope = CurrentScope();
    if (!InstalledScope->empty() && (InstalledScope() != guest || !scope.starts_with(account))) return;
    try {
        Store::Transaction whole;
        if (!guestId->empty()) RewardOfferClaims::FollowGuestToAccount(std::string(guest) + ":" + guestId(), scope);
        InstalledScope = std::string(Installed(scope));
    } catch (const std::exception& error) {
        Logger::Warning(std::string("It isn't noted yet whose progress this is: ") + error.what(), "Save");
    }
}

void EconomyInstallState::ApplySnapshot(const SaveRecord& record, const std::function<void()>& alongside) {
    const std::string scope = CurrentScope();
    ::Install(record, [&] {
        RewardOfferClaims::MergeAfterCloudInstall(scope);
        InstalledScope = scope;
        alongside();
    });
}
