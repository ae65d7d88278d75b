#include "ui/PausePanel.h"

#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/draw/Window.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"
#include "flow/TutorialScene.h"
#include "framework/LinkData.h"
#include "meta/Infomation.h"
#include "save/CloudSaveUiHelper.h"
#include "save/CouponManager.h"
#include "tutorial/Tutorial4Manager.h"
#include "ui/Alram.h"
#include "ui/CloudPopup.h"
#include "ui/EndPanel.h"
#include "ui/UIManager.h"

COMPONENT(PausePanel);

constexpr int tapsForID = 10;
constexpr double tapTime = 3;  // s, unscaled, between two of them

// It ends with the game; in the abyss the last fire keeps it.
static bool IsInRun() {
    return services.Grid->curMap && !services.Grid->IsAtHome() && !IsTutorialScene();
}

static bool CanGiveUp() { return IsInRun() && !services.Tutorial4; }  // else he leaves the game

static bool IsKeptByFire() {
    return services.Grid->IsInAbyss() && !services.Arcade->PlaysArcade() && GridManager::AbyssMiddleSaveSelectedStage.IsStored();
}

static const char* GiveUpQuestion() { return IsKeptByFire() ? "GiveUpAbyssQuestion" : "GiveUpQuestion"; }
static const char* QuitQuestion() {
    if (!Store::Problem().empty()) return "NothingIsSaved";
    return !IsInRun() ? "QuitQuestion" : IsKeptByFire() ? "QuitAbyssQuestion" : "QuitRunQuestion";
}

void PausePanel::OnCreated() {
    services.Ui->pausePanel = &ThisObject();
    socialID->Listen(PointerEvents::Click, this, [this](const Pointer&) { SocialIDCheck(); });
    couponInput->Submitted.Add(&*services.Coupons, &CouponManager::UseCoupon);
    SelectOptionTab(0);
}

void PausePanel::OnEnabled() {
    showsSocialID = false;
    PlatformSocial::Authenticate(false, [](bool isSignedIn, const std::string&) { if (isSignedIn) CloudSaveUiHelper::NotifySocialSignInReady(); });
    Refresh();
}

void PausePanel::Refresh() {
    for (int i = 0; i < static_cast<int>(languages.size()); ++i)
        languages[i]->Child("Cursor")->SetActive(i == Int(services.Progression->SelectedLanguage()));
    goToCampButtonText->Key(CanGiveUp() ? "ToCamp" : "Quit");
    for (auto& [popup, question] : {std::pair(giveUpPopup, GiveUpQuestion()), {quitPopup, QuitQuestion()}})
        popup->ThisObject().Child("Window/Question")->Find<Text>()->Key(question);

    const bool isSignedIn = CloudSaveUiHelper::IsSocialSignedIn();
    signInButton->SetActive(!isSignedIn);
    cloudPanel->SetActive(isSignedIn && CloudSaveUiHelper::IsCloudSaveLoadAllowed());
    redeem->interactable = !services.Coupons->IsAsking(couponInput->Get());
    account->Set(showsSocialID ? PlatformSocial::UserId() : services.Strings->GetString(isSignedIn ? "SignedIn" : "SignedOut", PlatformSocial::UserName()));
}

void PausePanel::Back() { services.Game->GamePause(); }

void PausePanel::SelectOptionTab(int index) {
    for (int i = 0; i < static_cast<int>(pausePanelTabs.size()); ++i) {
        pausePanelTabs[i]->SetActive(i == index);
        tabButtons[i]->Child("Cursor")->SetActive(i == index);
    }
}

void PausePanel::SelectLanguage(int index) {
    services.Progression->SelectedLanguage(LanguageCode{std::clamp(index, 0, Int(LanguageCode::Total) - 1)});
    Refresh();
}

// ---- The account ----

void PausePanel::ConnectGamesService() {
    CloudSaveUiHelper::ConnectGamesService(*gamesServicePopup, [window = gamesServicePopup] { window->Close(); });
}

// The window rises in the camp, not over the pause, which stays if it is only just opening.
void PausePanel::OpenCloudPopup(void (CloudPopup::*open)()) {
    Back();
    if (Clock::timeScale > 0) (services.Ui->Get<CloudPopup>().*open)();
}

void PausePanel::OpenCloudSavePopup() { OpenCloudPopup(&CloudPopup::OpenCloudSavePopup); }
void PausePanel::OpenCloudLoadPopup() { OpenCloudPopup(&CloudPopup::OpenCloudLoadPopup); }

void PausePanel::SocialIDCheck() {
    if (Clock::unscaledTime - std::exchange(lastSocialIDCheck, Clock::unscaledTime) > tapTime) socialIDCheckCount = 0;
    if (++socialIDCheckCount < tapsForID) return;
    socialIDCheckCount = 0;
    showsSocialID = true;
    Device::Clipboard(PlatformSocial::UserId());
    Refresh();
}

void PausePanel::UseCoupon() { services.Coupons->UseCoupon(couponInput->Get()); }

void PausePanel::OpenLink(std::string page) {
    const bool isJapanese = services.Progression->SelectedLanguage() == LanguageCode::Japan;
    const LinkData* own = isJapanese ? FindRecord<LinkData>(page + "Japan") : nullptr;
    Device::OpenLink((own ? *own : RecordOf<LinkData>(page)).address);
}

void PausePanel::SendBugReport() {
    const DeviceFacts& facts = Device::facts;
    const std::string subject = services.Strings->GetString("EmailReportTitle"),
                      body = services.Strings->GetString("EmailReportBody", facts.version, facts.model, facts.system);
    Device::OpenLink("mailto:" + RecordOf<LinkData>("Support").address + "?subject=" + Device::Escape(subject) +
                     "&body=" + Device::Escape(body));
}

// ---- The way out ----

void PausePanel::Leave() { (CanGiveUp() ? giveUpPopup : quitPopup)->Open(); }

static bool HasToLose() {
    if (!services.Ui || !services.Grid || !services.Grid->curMap || IsTutorialScene() || services.Transitions->isPopup) return false;
    return IsInRun() || !Store::Problem().empty();
}

// As soon as the pause can open.
static Routine AskToQuit() {
    PausePanel& panel = services.Ui->Get<PausePanel>();
    while (Clock::timeScale > 0 || !IsShown(&panel.ThisObject())) {
        services.Game->GamePause();
        co_await NextFrame;
        if (!HasToLose()) co_return;
    }
    panel.quitPopup->Open();
}

// He has fallen, and could still go on at his last fire.
static bool AsksBesideFire() {
    if (!services.Ui || !services.Transitions || !services.Transitions->isPopup) return false;
    const auto paper = services.Ui->Get<EndPanel>().Shown();
    int token = 0;
    return paper && IsShown(paper->fire) && paper->answer == PaperAnswer::None &&
           services.Alert->TryOpenWithTokenPreservingTimeScale([] { services.Game->GameQuit(); }, services.Strings->GetString(QuitQuestion()), 2, token);
}

// Who closes the window in a run may not know that it ends, nor on a full disk what he loses. Who closes it once more does.
static const bool asksFirst = (Window::AsksFirst = [] {
    static RoutineHandle asking;
    if (AsksBesideFire()) return true;
    if (!HasToLose() || asking.IsRunning() || IsShown(&services.Ui->Get<PausePanel>().quitPopup->ThisObject())) return false;
    asking = services.Game->Start(AskToQuit());
    return true;
}) != nullptr;
