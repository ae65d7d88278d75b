#include "save/CloudSaveUiHelper.h"

#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "engine/platform/GamesService.h"
#include "flow/TutorialScene.h"
#include "meta/AchieveManager.h"
#include "meta/Infomation.h"
#include "save/UserDataManager.h"
#include "ui/Alram.h"
#include "ui/Panel.h"

bool CloudSaveUiHelper::IsCloudSaveLoadAllowed() {
    if (IsTutorialScene() || (services.Progression && Infomation::AutoSave)) return false;
    const auto grid = services.Grid;
    return grid && grid->IsAtHome();
}

std::string CloudSaveUiHelper::GetPreviewStatusText(const UserDataManager& saves) {
    switch (saves.PreviewState()) {
        case CloudPreviewLoadState::Empty: return "CloudLoadEmpty";
        case CloudPreviewLoadState::Offline: return "NoInternet";
        case CloudPreviewLoadState::SignedOut: return "GamesServiceRequire";
        case CloudPreviewLoadState::Failed: return "CloudLoadFail";
        case CloudPreviewLoadState::InvalidData: return "CloudLoadInvalid";
        default: return "CloudLoadSuccess";  // it still looks
    }
}

void CloudSaveUiHelper::ConnectGamesService(Popup& window, std::function<void()> onSignedIn) {
    PlatformSocial::Authenticate(true, [window = Ref(&window), onSignedIn = std::move(onSignedIn)](bool isSignedIn, const std::string& status) {
        if (isSignedIn) NotifySocialSignInReady();
        if (!window || !window->ThisObject().IsActive()) return;
        int token = 0;
        if (isSignedIn) onSignedIn();
        else if (status != Name(SignInStatus::Canceled))  // he knows that
            services.Alert->TryOpenWithTokenPreservingTimeScale({}, services.Strings->GetString("SignInFailed"), 1, token);
    });
}

void CloudSaveUiHelper::NotifySocialSignInReady() {
    if (auto achievements = services.Achievements) achievements->LoadAchievemenet();
    if (auto saves = services.UserData) saves->PreLoad();
}
