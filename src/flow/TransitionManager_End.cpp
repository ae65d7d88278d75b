#include "bosses/Boss.h"
#include "characters/Player.h"
#include "dungeon/GridManager.h"
#include "engine/Store.h"
#include "flow/AbyssManager.h"
#include "flow/EndScene.h"
#include "flow/GameManager.h"
#include "flow/RunSummary.h"
#include "flow/TransitionManager.h"
#include "meta/DialogManager.h"
#include "meta/Infomation.h"
#include "platform/ProgressionFunnel.h"
#include "ui/EndPanel.h"
#include "ui/HudPanel.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

// How a run ends:
//
//     by                        first                              papers             then
//     death, giving up          curtain                            result             camp, the same hero again, or the fire
//     the door of a won stage   curtain, below stage 2 only        clear, record      camp
//     the ending item           the story's end                    clear, record      camp
//     the abyss eye's death     its last moment                    clear, record      camp
//     an arcade's last boss     curtain                            clear, record      camp

constexpr float breath = 1, curtain = 1;  // s

void TransitionManager::BeginResultPresentation() { Start(EndRun(RunEnd::Lost)); }
void TransitionManager::BeginClearPresentation() { Start(EndRun(RunEnd::StageCleared)); }
void TransitionManager::BeginEndingPresentation() { Start(EndRun(RunEnd::StoryEnded)); }
void TransitionManager::BeginAbyssEndingPresentation() { Start(EndRun(RunEnd::AbyssEyeFell)); }
void TransitionManager::ArcadeClear() { Start(EndRun(RunEnd::ArcadeWon)); }

Routine TransitionManager::EndRun(RunEnd end) {
    if (std::exchange(isPopup, true)) co_return;
    services.Game->FloorStart(false);
    services.Game->stageEnd = true;  // the run's clock stops
    services.Ui->CloseWithRun();
    if (services.Ui->hud && services.Ui->Hud().bossHPGaugeObject) services.Ui->Hud().bossHPGaugeObject->SetActive(false);
    if (end == RunEnd::AbyssEyeFell || end == RunEnd::ArcadeWon) co_await EndOfFrame;  // whose fall ends it counts, too
    const RunSummary run = RunSummary::Take(end);
    DialogManager::Hear(run);
    if (end == RunEnd::Lost && !run.hasFire) CountLoss();  // else he may still go on
    Store::TrySave();  // it holds, however the game ends; but a full disk keeps no paper from him

    if (end != RunEnd::Lost && end != RunEnd::StageCleared) {
        if (end != RunEnd::AbyssEyeFell) services.Sound->BGMPlay(nullptr);
        co_await Seconds(breath);
    }
    if (end != RunEnd::StageCleared || run.stage < 2) {
        services.Game->ScreenFadeOut();
        if (end == RunEnd::StoryEnded) co_await EndScene::Show("StoryEnd", run);
        else if (end == RunEnd::AbyssEyeFell) co_await EndScene::Show("LastMoment", run);
        else co_await Seconds(curtain);
        for (auto& monster : std::vector(services.Grid->curMap->enemyList))  // nobody sees them any more
            if (const auto boss = monster.As<Boss>()) boss->EndAttacks();
    }

    EndPanel& panel = services.Ui->Get<EndPanel>();
    panel.ThisObject().SetAsLastSibling();
    panel.ThisObject().SetActive(true);
    services.Sound->PlayOneShotSFX(end == RunEnd::Lost ? services.Sound->stageFailSFX : services.Sound->stageClearSFX);
    PaperAnswer answer = PaperAnswer::None;
    const std::vector<Ref<PaperScreen>> papers = panel.PapersOf(run);
    for (const Ref<PaperScreen>& paper : papers) {
        paper->ThisObject().SetActive(true);
        paper->Start(paper->Show(run));
        co_await Until([paper] { return !paper || paper->answer != PaperAnswer::None; });
        if (!paper) co_return;       // its scene was left
        answer = paper->answer;
        if (paper == papers.back()) services.Sound->BGMPlay(nullptr);
        co_await paper->RollUp();
    }
    if (answer == PaperAnswer::Next && run.IsDeep() && services.Abyss->AbyssEyeClear) co_await EndScene::Show("Epilogue", run);
    if (answer == PaperAnswer::Fire) {
        CandleRivive();
    } else if (answer == PaperAnswer::Retry) {
        GameManager::QueueResultAction(run.stage > 8);
        ReturnToLobby(false, "retry_requested");
    } else {
        GoToLobby(end != RunEnd::Lost);
    }
}

// ---- Back to the fire ----

void TransitionManager::CandleRivive() {
    GameManager& game = *services.Game;
    game.RestoreRun();
    game.CurPlayer()->WakeAtFire();
    ProgressionFunnel::ResumeMemoryCheckpoint();
    game.ScreenFadeIn();
    isPopup = game.stageEnd = services.Progression->isDie = false;  // he may still come home as a winner
    game.FloorStart(true);
    services.Sound->PlayOneShotSFX(services.Sound->checkPointSFX);
    PlayMusicOfRoom();
}
