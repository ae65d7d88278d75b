#include "tutorial/TutorialClearManager.h"

#include "characters/Player.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "flow/GameManager.h"
#include "meta/Infomation.h"
#include "platform/Analytics.h"
#include "save/UserDataManager.h"
#include "tutorial/Guides.h"
#include "ui/CandlePanel.h"
#include "ui/UIManager.h"

COMPONENT(TutorialClearManager);

void TutorialClearManager::OnFirstFrame() {
    if (services.Progression->tutorialClear == 1) ThisObject().Destroy();
}

void TutorialClearManager::OnDestroyed() {
    if (services.Analytics && Infomation::tutorialClear == 0) services.Analytics->TutorialAbandoned(StepName(), step, "SceneDestroyed");
}

void TutorialClearManager::Tutorial() {
    Reached();
    services.Analytics->TutorialStepStarted(StepName(), 0, "TutorialStart");
    telling = Start(TutorialStart());
    Start(StayInHall());
}

// The guards he left may still strike him down, and he goes on at an earlier fire. Then it waits until he wins here.
Routine TutorialClearManager::StayInHall() {
    const auto hall = services.Grid->curMap;
    co_await Until([hall] { return services.Grid->curMap != hall; });
    telling.Stop();
    Rest();
    step = 0;
}

Routine TutorialClearManager::TutorialStart() {
    co_await Until([] { return services.Grid->curMap->IsWon() && !services.Game->CurPlayer()->IsImmotal; });  // as long as the boss's name is shown
    co_await Say(Speaker::Narrator, "TutorialClear_Text1");
    co_await Moment();
    co_await SayText(Speaker::Narrator, "TutorialClear_Text2");
    co_await SendToFire([] { return std::ranges::any_of(services.Grid->curMap->CampFireList, [](auto& fire) { return fire->IsOn(); }); });
    co_await While([] { return IsShown(&services.Ui->Get<CandlePanel>().ThisObject()); });  // he takes one of its cards
    co_await Say(Speaker::Narrator, "TutorialClear_Text3");
    co_await Press();
    if (services.Grid->npcCage) {              // else he has been there already
        co_await Say(Speaker::Narrator, "TutorialClear_Text4");
        co_await Press();
    }
    tutorialTextIndex(6);
    co_await Say(Speaker::Narrator, "TutorialClear_Text5");
    co_await Moment();
    Hush();

    services.Analytics->TutorialStepCompleted(StepName(), step, "TutorialComplete");
    services.Progression->tutorialClear = 1;
    Completed();
    GetAntryCharacter();
    ThisObject().Destroy();
}

void TutorialClearManager::GetAntryCharacter() {
    Guides::OpenFirstHeroes();
    if (Infomation::AutoSave) services.UserData->AutoSave();
}
