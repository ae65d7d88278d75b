#include "tutorial/TutorialBattleManager.h"

#include "dungeon/GridManager.h"
#include "flow/TransitionManager.h"
#include "meta/Infomation.h"
#include "platform/ProgressionFunnel.h"
#include "ui/PagedPopup.h"
#include "ui/UIManager.h"

COMPONENT(TutorialBattleManager);

void TutorialBattleManager::OnFirstFrame() {
    if (Infomation::tutorialBattle == 1) ThisObject().Destroy();
}

bool TutorialBattleManager::IsDue() const { return Infomation::tutorial > 3 && services.Grid->curMap->HasFoes(); }

Routine TutorialBattleManager::Teach() {
    const Ref<BattlePages> pages = &services.Ui->Get<BattlePages>();
    pages->Show();
    co_await While([pages] { return IsShown(&pages->ThisObject()); });  // however they were closed
    Infomation::tutorialBattle = 1;
    ProgressionFunnel::Record("tutorial", pages->guide, pages->tutorialIndex, "completed", -1);
    services.Transitions->BeginFloor();
    ThisObject().Destroy();
}
