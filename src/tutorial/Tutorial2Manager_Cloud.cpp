#include "engine/Clock.h"
#include "flow/GameManager.h"
#include "platform/ProgressionFunnel.h"
#include "save/CloudSaveUiHelper.h"
#include "save/UserDataManager.h"
#include "tutorial/Tutorial2Manager.h"
#include "ui/Alram.h"
#include "ui/TutorialCloudLoadPopup.h"
#include "ui/UIManager.h"

// Who has played on another phone finds his game here before he begins anew.

constexpr double longestLook = 10;  // s, of real time, for the sign-in and for what lies there

static TutorialCloudLoadPopup& Question() { return services.Ui->Get<TutorialCloudLoadPopup>(); }

void Tutorial2Manager::Report(const char* action) const { ProgressionFunnel::Record("tutorial", StepName(), step, action, -1); }

// He sleeps on meanwhile, so a guest waits for nothing.
Routine Tutorial2Manager::LookIntoCloud() {
    double end = Clock::RealTime() + longestLook;
    co_await While([end] { return PlatformSocial::IsAuthenticationInProgress() && Clock::RealTime() < end; });
    Report("auth_wait_finished");
    UserDataManager& cloud = *services.UserData;
    if (CloudSaveUiHelper::IsSocialSignedIn()) {
        cloud.PreLoad();
        end = Clock::RealTime() + longestLook;
        co_await While([&cloud, end] { return cloud.IsCloudPreviewLoadInProgress() && Clock::RealTime() < end; });
    }
    Report("cloud_preview_wait_finished");
    if (!cloud.HasPreviewData()) co_return;

    Clock::timeScale = 0;
    Question().Open();
    Report("cloud_prompt_shown");
    co_await RealSeconds(0.5);
    if (!services.Alert->IsOpend()) Clock::timeScale = 1;  // else he has declined at once, and is asked the next question
}

bool Tutorial2Manager::IsAsked() const { return Question().ThisObject().IsActive() || services.UserData->IsCloudLoadInProgress(); }

// With his game the whole game starts again. If that fails, he is asked again.
void Tutorial2Manager::TutorialCloudLoad() {
    Report("cloud_restore_requested");
    Clock::timeScale = 1;
    services.UserData->LoadFromTutorialCloudPrompt();
    Question().Refresh();
}

// He knows the game already.
void Tutorial2Manager::TutorialCloudLoadCancle() {
    Report("cloud_restore_declined");
    Clock::timeScale = 1;
    Question().Close();
    services.Game->TutorialSkipPopup();
}
