#include <cmath>

#include "characters/Player.h"
#include "characters/PlayerMove.h"
#include "characters/SwipeDetector.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "dungeon/WorldMapManager.h"
#include "engine/Animator.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Tween.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"
#include "flow/TutorialScene.h"
#include "framework/Logger.h"
#include "framework/SceneFlow.h"
#include "framework/Yielders.h"
#include "meta/AchieveManager.h"
#include "meta/DialogManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "platform/Analytics.h"
#include "platform/ProgressionFunnel.h"
#include "tutorial/Guides.h"
#include "tutorial/Tutorial2Manager.h"
#include "tutorial/Tutorial4Manager.h"
#include "tutorial/Tutorial5Manager.h"
#include "ui/Alram.h"
#include "ui/PausePanel.h"
#include "ui/RevivePanel.h"
#include "ui/ScreenShot.h"
#include "ui/TextController.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

constexpr float pauseFadeTime = 0.2f;   // s
constexpr double resultActionWait = 15;  // s, for the new scene to be ready

bool GameManager::IsCovered() const {
    const auto& transitions = *services.Transitions;
    return IsShown(screenTransitionMask) || IsShown(services.WorldMap->worldMapObject) ||
           IsShown(transitions.floorTransition) || IsShown(transitions.screenTransitionBlack) || IsShown(transitions.screenTransitionWhite);
}

void GameManager::ReportAbandoned() {
    if (!services.Grid->curMap) return;
    Map& room = *services.Grid->curMap;
    services.Analytics->GameAbandoned(room.ThisObject().name, room.floor, Clock::RealTime() - sessionStartTime);
}

// ---- Pause, and the way out ----

void GameManager::GamePause() {
    if (IsTutorialScene()) return;
    if (Clock::timeScale > 0 && services.Input) services.Input->CancelInterruptedInput();  // a charge may have slowed time
    UIManager& ui = *services.Ui;
    const bool isUsualPace = Clock::timeScale == 1 || (Clock::timeScale > 0 && services.Transitions->IsBossCardShown());
    const bool isOpening = isUsualPace && !services.Transitions->isTransition && !services.Transitions->isPopup && !IsCovered();
    const bool isClosing = Clock::timeScale == 0 && IsShown(ui.pausePanel);  // others stop time, too
    if (!isOpening && !isClosing) return;
    PausePanel& panel = ui.Get<PausePanel>();
    if (Tweens::IsTweening(*panel.frame)) return;
    if (isOpening) {
        Clock::timeScale = 0;
        ui.FadeInCommonDim({.seconds = pauseFadeTime, .onClick = [this] { GamePause(); }, .front = &panel.ThisObject(), .onTop = true});
        panel.Open();
    } else {
        Clock::timeScale = 1;
        panel.Close();
        ui.FadeOutCommonDim(pauseFadeTime);
    }
}

// Nobody fights who looks at another window.
void GameManager::OnApplicationFocus(bool hasFocus) {
    isAway = !hasFocus;
    if (isAway) PauseForWhoIsAway();
}

// Behind a curtain nobody can pause: then as soon as it has opened.
void GameManager::PauseForWhoIsAway() {
    isAway = services.Grid->curMap && !services.Grid->IsAtHome() && Clock::timeScale > 0;
    if (isAway) GamePause();
}

// Is heard like the button that does the same.
void GameManager::BackKey() {
    if (services.Texts->isTextControl) return;
    UIManager& ui = *services.Ui;
    const Ref<Object> before = ui.TopPopup();
    const bool isAsked = services.Alert->IsOpend();
    if (isAsked) services.Alert->Dismiss();
    else if (!ui.CloseTopPopup()) IsTutorialScene() ? TutorialSkipPopup() : GamePause();  // has no pause, but time stands still while he is asked
    if (services.Alert->IsOpend() != isAsked || ui.TopPopup() != before) services.Sound->PlayOneShotSFX(SoundClip("Button"));
}

void GameManager::ShowQuitPopup(bool isShown) {
    PausePanel& panel = services.Ui->Get<PausePanel>();
    isShown ? panel.quitPopup->Open() : panel.quitPopup->Close();
}

void GameManager::CloseQuitPopup() { ShowQuitPopup(false); }

void GameManager::GameGiveUp() {
    if (services.Grid->IsAtHome() || services.Tutorial4) return ShowQuitPopup(true);
    if (IsShown(services.Ui->pausePanel)) {
        PausePanel& panel = services.Ui->Get<PausePanel>();
        panel.giveUpPopup->ThisObject().SetActive(false);
        panel.ThisObject().SetActive(false);
        services.Ui->FadeOutCommonDim(pauseFadeTime);
    }
    Clock::timeScale = 1;
    services.Progression->BeHit = "GiveUp";
    Player& player = *CurPlayer();
    player.attackedEnemy = nullptr;
    if (player.ExistHP()) {
        player.SetShield(0);
        player.SetHP(0);
    }
    player.HPReduce();
    services.Ui->Get<RevivePanel>().Decline();  // he may have been asked before he looked away
    if (player.IsDrop) services.ScreenCapture->Start(services.ScreenCapture->TakeScreenShot(0));
}

void GameManager::GameQuit() {
    ProgressionFunnel::RecordCurrent("quit_requested");
    ReportAbandoned();
    Engine::Quit();
}

// ---- The guides are skipped ----

void GameManager::TutorialSkipPopup() {
    // The corridor begins in the dark, and can be skipped from there on.
    if (services.Tutorial2 ? IsShown(services.Transitions->floorTransition) : IsCovered()) return;
    int token = 0;
    services.Alert->TryOpenWithTokenPausingTimeScale([this] { TutorialGameSkip(); }, services.Strings->GetString("TutorialSkipQuestion"), 2, token);
}

void GameManager::TutorialGameSkip() {
    ProgressionFunnel::RecordCurrent("skip_confirmed");
    Clock::timeScale = 1;
    const bool isClosingTalk = services.Tutorial5 && services.Tutorial5->tutorialTextIndex() != 0;
    Guides::Pass(isClosingTalk ? 5 : 4);       // else he'd hear it once more
    services.Ui->IsMenuFolded = true;
    checkPointMap = nullptr;
    stageEnd = false;
    if (services.Tutorial2) services.Tutorial2->LoadScene();  // which it holds ready
    else LoadScene("Game");
}

// ---- Another scene ----

void GameManager::LoadScene(const std::string& sceneName, bool isClear) {
    if (sceneName != "Game") ClearResultAction();
    ProgressionFunnel::RecordCurrent(isClear ? "clear_return_requested" : "scene_requested");
    ReportAbandoned();
    Start(LoadAsyncScene(sceneName, isClear));
}

Routine GameManager::LoadAsyncScene(std::string sceneName, bool isClear) {
    Tweens::KillAll();
    services.Progression->prevSceneName = ::Scenes::Current().name;
    bool isReady = false;
    co_await GameSessionBinding::PrepareForScene(sceneName, [&](bool ready) { isReady = ready; });
    if (!isReady) ClearResultAction();
    const bool isRunOver = !CurPlayer() || !CurPlayer()->ExistHP() || services.Transitions->isClick;
    if (isReady) {
        ProgressionFunnel::SceneExit(isClear);
        ::Scenes::Load(sceneName);
    } else if (isRunOver) {
        ::Scenes::Load(SceneRouteCatalog::SplashSceneName);  // nobody could go on here
    } else {
        if (auto player = CurPlayer(); player->thisPlayerMove) player->thisPlayerMove->Enabled(true);
        if (!services.Transitions->TryCompleteFloorTransitionSceneLoadHandoff()) ScreenFadeIn();
    }
}

void GameManager::QueueResultAction(bool abyss) { pendingResultAction = true, pendingResultAbyss = abyss; }
void GameManager::ClearResultAction() { pendingResultAction = pendingResultAbyss = false; }

Routine GameManager::ResumeResultAction() {
    const bool isQueued = pendingResultAction, abyss = pendingResultAbyss;
    ClearResultAction();
    if (!isQueued) co_return;
    auto isReady = [this] {
        auto player = CurPlayer();
        return services.Grid->IsAtHome() && player && player->ExistHP() &&
               !services.Transitions->isTransition && !IsCovered() && Clock::timeScale > 0 &&
               services.Progression->tutorialDie == 2 && player->thisPlayerMove && !services.Ui->Holds(Act::Steps);  // the roster may be open
    };
    const double deadline = Clock::RealTime() + resultActionWait;
    while (Clock::RealTime() < deadline) {
        if (isReady() && CurPlayer()->thisPlayerMove->TryStartRunFromLobby(abyss)) {
            ProgressionFunnel::RecordCurrent("retry_handoff_started");
            co_return;
        }
        co_await NextFrame;
    }
    ProgressionFunnel::RecordCurrent("retry_handoff_timeout");
    Logger::Warning("Could not finish result action; player remains in camp.");
}

// ---- The scene's own curtain ----

void GameManager::ScreenFadeIn() {
    if (screenTransitionMask && screenTransitionAnimator) Start(ScreenFadeInCoroutine());
}

Routine GameManager::ScreenFadeInCoroutine() {
    screenTransitionMask->SetActive(true);
    screenTransitionAnimator->ThisObject().TrySend("PositionSetting");
    screenTransitionAnimator->Play("Black");
    screenTransitionAnimator->SetBool("TransitionReverse", true);
    co_await Yielders::WaitForAnimation(screenTransitionAnimator, "TransitionReverse");
    screenTransitionMask->SetActive(false);
    services.Transitions->isTransition = false;
}

void GameManager::ScreenFadeOut() {
    if (services.Transitions->isTransition || !screenTransitionMask) return;
    services.Transitions->isTransition = true;
    screenTransitionMask->SetActive(true);
    screenTransitionAnimator->ThisObject().TrySend("PositionSetting");
    screenTransitionAnimator->Play("Clean");
    screenTransitionAnimator->SetBool("Transition", true);
}
