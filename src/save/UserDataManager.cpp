#include "save/UserDataManager.h"

#include <nlohmann/json.hpp>

#include "engine/Clock.h"
#include "engine/Script.h"
#include "engine/Within.h"
#include "engine/platform/Platform.h"
#include "flow/TransitionManager.h"
#include "framework/Logger.h"
#include "framework/SceneFlow.h"
#include "platform/PlatformSocial.h"
#include "save/CloudRecord.h"
#include "save/CloudSavePayloadCodec.h"
#include "save/CloudSaveUiHelper.h"
#include "save/EconomyInstallState.h"
#include "save/LegacyCloudSaveUiNotifier.h"
#include "ui/BottomMenu.h"
#include "ui/UIManager.h"

COMPONENT(UserDataManager);

constexpr double answerTime = 20;  // s

// The last save in the binary form of long ago that was loaded here, and whose it is.
static Saved<std::string> restoredLegacyPayload{"RestoredLegacyCloudPayload_v1"};

namespace {

// What one player's cloud is known to hold.
struct Known {
    CancellationToken player = PlatformSocial::Account();
    CloudPreviewLoadState state = CloudPreviewLoadState::NotRequested;
    std::optional<CloudRecord> seen;      // so has the player
    CloudSavePayload save;                // as read from it
    int question = 0;                     // only the last one's answer counts
    bool isSaving = false;
    std::string asked;                    // what he has saved last, whatever became of it
    std::vector<std::string> sent;        // each may lie there though nobody confirmed that, or arrive late
    Task<CloudRecord> write;              // the last one's

    bool IsHis(const CloudRecord& record) const { return !record.IsEmpty() && std::ranges::count(sent, record.data) > 0; }

    void Forget() { state = CloudPreviewLoadState::NotRequested, seen.reset(), save = {}; }
    void See(const CloudRecord& record);
    void Overtake() {                     // whoever looks now, for one who will see more
        ++question;
        if (!seen) state = CloudPreviewLoadState::Failed;
    }
};

Known& Cloud() {
    static std::optional<Known> known;
    if (!known || known->player.IsCancelled()) known.emplace();
    return *known;
}

void Known::See(const CloudRecord& record) {
    using enum CloudPreviewLoadState;
    seen = record;
    save = record.problem.empty() ? CloudSavePayloadCodec::TryDecode(record.data) : CloudSavePayload{.error = record.problem, .isNewer = record.isNewer};
    state = save.record ? Ready : record.IsEmpty() ? Empty : InvalidData;
    if (!record.problem.empty()) Logger::Error("[UserDataManager] Invalid cloud User wrapper: " + record.problem);
}

std::string GetLegacyCloudRestoreToken(const CloudRecord& record) { return CloudPayloadFingerprint::Compute(CloudRecord::UserId() + "\n" + CloudPayloadFingerprint::Compute(record.data)); }

bool HasRestoredLegacyCloudPayload(const CloudRecord& record) {
    return restoredLegacyPayload() == GetLegacyCloudRestoreToken(record) && EconomyInstallState::IsScopeInstalled(EconomyInstallState::CurrentScope());
}

// Also when nobody has noticed yet that another player is signed in now.
bool HasLeft(const CancellationToken& player) {
    PlatformSocial::RefreshUserIdentity();
    return player.IsCancelled();
}

void Tell(const std::function<void(ICloudSaveUiNotifier&)>& news) {
    if (services.UserData) news(*services.UserData->notifier);
}

}  // namespace

UserDataManager::UserDataManager() : notifier(std::make_unique<LegacyCloudSaveUiNotifier>()) {}
void UserDataManager::OnEnabled() { PlatformSocial::UserIdChanged.Add(this, &UserDataManager::HandlePlatformUserIdChanged); }
void UserDataManager::OnDisabled() { PlatformSocial::UserIdChanged.Remove(this, &UserDataManager::HandlePlatformUserIdChanged); }

void UserDataManager::HandlePlatformUserIdChanged(const std::string&, const std::string&) {
    notifier->HandleAccountChanged();
    PreLoadAnew();
}

// ---- What lies there ----

CloudPreviewLoadState UserDataManager::PreviewState() const {
    const CloudPreviewLoadState state = Cloud().state;
    const bool isSigningIn = state == CloudPreviewLoadState::SignedOut && PlatformSocial::IsAuthenticationInProgress();
    return isSigningIn ? CloudPreviewLoadState::WaitingForSignIn : state;
}

const SaveRecord* UserDataManager::UserDataPreview() const { return Cloud().save.record ? &*Cloud().save.record : nullptr; }

bool UserDataManager::IsCloudPreviewLoadInProgress() const {
    return PreviewState() == CloudPreviewLoadState::Loading || PreviewState() == CloudPreviewLoadState::WaitingForSignIn;
}

static Task<> Look(int question) {
    const CancellationToken player = Cloud().player;
    std::optional<CloudRecord> record;
    try {
        record = co_await Within(answerTime, CloudRecord::Read(), player);
    } catch (const std::exception& error) {
        if (!HasLeft(player)) Logger::Warning(std::string("[UserDataManager] Cloud preview failed: ") + error.what());
    }
    if (HasLeft(player) || Cloud().question != question) co_return;
    if (record) Cloud().See(*record);
    else Cloud().state = Platform::isOnline ? CloudPreviewLoadState::Failed : CloudPreviewLoadState::Offline;
    Tell([](auto& screens) { screens.RefreshPanels(); });
}

void UserDataManager::PreLoad() {
    using enum CloudPreviewLoadState;
    PlatformSocial::RefreshUserIdentity();
    const CloudPreviewLoadState state = Cloud().state;
    const bool isKnown = state == Loading || state == Ready || state == Empty || state == InvalidData;
    if (!isKnown || EconomyInstallState::IsInterrupted()) PreLoadAnew();
}

void UserDataManager::PreLoadAnew() {
    using enum CloudPreviewLoadState;
    PlatformSocial::RefreshUserIdentity();
    EconomyInstallState::Settle();
    if (EconomyInstallState::IsInterrupted() && Platform::isOnline) return BeginLoad(Which::Any);
    Known& cloud = Cloud();
    if (cloud.state == Loading || cloud.isSaving || isLoading) return;  // they tell it, too
    cloud.Forget();
    cloud.state = !Platform::isOnline ? Offline : CloudRecord::UserId().empty() ? SignedOut : Loading;
    if (cloud.state == Loading) Look(++cloud.question).Forget();
    notifier->RefreshPanels();
}

// ---- There ----

bool UserDataManager::IsCloudSaveWriteBusy() const { return Cloud().isSaving; }

static void SaveResult(const std::string& messageKey) {
    Cloud().isSaving = false;
    Tell([&](auto& screens) { screens.ShowSaveResult(messageKey == "CloudSaveComplete", messageKey); });
}

// How it ended, as a text's key.
static Task<std::string> RunCloudWriteUpdate(std::string payload, CancellationToken player) {
    const CloudRecord before = co_await Within(answerTime, CloudRecord::Read(), player);
    if (HasLeft(player)) co_return "";
    const std::optional<CloudRecord> seen = Cloud().seen;
    const bool isKnown = (seen ? before == *seen : before.IsEmpty()) || Cloud().IsHis(before);
    Cloud().See(before);
    const CloudSavePayload& save = Cloud().save;
    if (save.isNewer || before.revision < 0) co_return "CloudLoadInvalid";
    if (!isKnown) co_return "CloudSavedElsewhere";
    if (save.record && save.format == CloudSavePayloadFormat::LegacyBinary && !HasRestoredLegacyCloudPayload(before)) co_return "CloudLoadFirst";

    Cloud().sent.push_back(payload);
    Cloud().write = CloudRecord::Write(payload, before);
    std::optional<CloudRecord> there;
    try {
        there = co_await Within(answerTime, Cloud().write, player);
    } catch (const std::exception& error) {
        player.ThrowIfCancelled();
        Logger::Warning(std::string("[UserDataManager] Cloud save wasn't confirmed: ") + error.what());
    }
    if (!there) there = co_await Within(answerTime, CloudRecord::Read(), player);  // only the answer may be lost
    if (HasLeft(player)) co_return "";
    Cloud().See(*there);
    if (there->data == payload) co_return Cloud().sent = {payload}, "CloudSaveComplete";
    if (*there == before) co_return "CloudSaveFail";
    if (!Cloud().IsHis(*there)) co_return "CloudSavedElsewhere";
    co_return co_await RunCloudWriteUpdate(payload, player);  // an earlier one has arrived before it
}

static Task<> RunSave(std::string payload) {
    const CancellationToken player = Cloud().player;
    std::string result = "CloudSaveFail";
    try {
        result = co_await RunCloudWriteUpdate(payload, player);
    } catch (const std::exception& error) {
        if (!HasLeft(player)) Logger::Warning(std::string("[UserDataManager] Cloud save failed: ") + error.what());
        if (!Platform::isOnline) result = "NoInternet";
    }
    if (player.IsCancelled()) co_return;
    SaveResult(result);
    const Task<CloudRecord> late = Cloud().write;
    if (result == "CloudSaveComplete" || !late) co_return;
    CloudRecord there;
    try {
        there = co_await late;
    } catch (const std::exception&) {  // it has failed indeed
    }
    if (HasLeft(player) || Cloud().isSaving || Cloud().asked != payload || there.data != payload) co_return;
    Cloud().See(there);
    SaveResult("CloudSaveComplete");
}

void UserDataManager::Save() {
    PlatformSocial::RefreshUserIdentity();
    if (Cloud().isSaving || isLoading) return;  // their result comes
    if (!CloudSaveUiHelper::IsCloudSaveLoadAllowed()) return SaveResult("CloudOnlyInCamp");
    if (!Platform::isOnline) return SaveResult("NoInternet");
    if (CloudRecord::UserId().empty()) return SaveResult("GamesServiceRequire");
    if (!EconomyInstallState::IsReady()) return SaveResult("CloudLoadFirst");
    const std::string payload = CloudSavePayloadCodec::Encode(Snapshot());
    if (!CloudSavePayloadCodec::TryDecode(payload).record) return SaveResult("CloudSaveFail");  // nobody could load it
    Cloud().Overtake();
    Cloud().isSaving = true;
    Cloud().asked = payload;
    Cloud().write = {};
    RunSave(payload).Forget();
    notifier->RefreshPanels();
}

// ---- And back ----

void UserDataManager::Load() {
    if (CloudSaveUiHelper::IsCloudSaveLoadAllowed()) BeginLoad(Which::Seen);
    else notifier->ShowLoadFailed("CloudOnlyInCamp");
}

void UserDataManager::LoadFromTutorialCloudPrompt() { BeginLoad(Which::Any); }

void UserDataManager::BeginLoad(Which which) {
    PlatformSocial::RefreshUserIdentity();
    if (isLoading) return;
    if (Cloud().isSaving) return notifier->ShowLoadFailed("CloudSaving");
    if (!Platform::isOnline) return notifier->ShowLoadFailed("NoInternet");
    if (CloudRecord::UserId().empty()) return notifier->ShowLoadFailed("GamesServiceRequire");
    isLoading = true;
    Start(LoadRecord(which));
    notifier->RefreshPanels();
}

Routine UserDataManager::LoadRecord(Which which) {
    const CancellationToken player = Cloud().player;
    std::string problem = "CloudLoadFail";
    Cloud().Overtake();
    try {
        const CloudRecord record = co_await Within(answerTime, CloudRecord::Read(), player);
        if (HasLeft(player)) throw CancelledError();
        const bool isKnown = which == Which::Any || (Cloud().seen && record == *Cloud().seen);
        Cloud().See(record);
        const CloudSavePayload& save = Cloud().save;
        problem = record.IsEmpty() ? "CloudLoadEmpty" : !save.record ? "CloudLoadInvalid" : !isKnown ? "CloudSavedElsewhere" : "";
        if (problem.empty()) {
            problem = "NothingIsSaved";
            Store::KeepCopy("before-load");  // for who has chosen the wrong side
            EconomyInstallState::ApplySnapshot(*save.record, [&] {
                UIManager::IsMenuFolded = true;
                if (save.format == CloudSavePayloadFormat::LegacyBinary) restoredLegacyPayload = GetLegacyCloudRestoreToken(record);
            });
            problem.clear();
        }
    } catch (const std::exception& error) {
        if (!HasLeft(player)) Logger::Error(std::string("[UserDataManager] Failed to apply full cloud load: ") + error.what());
        if (!Platform::isOnline) problem = "NoInternet";
    }
    if (player.IsCancelled() || !problem.empty()) {
        isLoading = false;
        if (player.IsCancelled()) PreLoadAnew();
        else notifier->ShowLoadFailed(problem);
        co_return;
    }
    notifier->MarkLoadSucceeded();
    BottomMenu::ForgetNews();
    Clock::timeScale = 1;
    co_await services.Transitions->HandOver({.scene = SceneRouteCatalog::SplashSceneName});
}

static const ScriptState cloudState([](nlohmann::json& state) {
    if (!services.UserData) return;
    const Known& cloud = Cloud();
    state["cloud"]["state"] = Name(services.UserData->PreviewState());
    state["cloud"]["revision"] = cloud.seen ? cloud.seen->revision : 0;
    state["cloud"]["busy"] = cloud.isSaving || services.UserData->IsCloudLoadInProgress();
});
