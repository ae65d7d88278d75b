#include "tutorial/TutorialDieManager.h"

#include "data/StringManager.h"
#include "flow/GameManager.h"
#include "meta/Infomation.h"
#include "meta/PlayerSelect.h"
#include "tutorial/CampExitGuide.h"
#include "ui/RosterPanel.h"
#include "ui/UIManager.h"

COMPONENT(TutorialDieManager);

void TutorialDieManager::OnFirstFrame() {
    if (services.Progression->tutorialDie != 2) return;
    if (CampExitGuide::CampExitGuideState == CampExitGuide::Armed) CampExitGuide::Show();
    ThisObject().Destroy();
}

void TutorialDieManager::Tutorial() {
    if (services.Progression->tutorialDie != 1 || step != 0) return;
    Start(TutorialStart());
    Start(EndWithCamp());
}

static bool IsRosterShown() { return IsShown(&services.Ui->Get<RosterPanel>().ThisObject()); }

Routine TutorialDieManager::TutorialStart() {
    tutorialTextIndex(1);
    co_await NextFrame;
    co_await While([] { return services.Game->IsCovered(); });  // he sees the camp before he reads of it
    if (services.Progression->isDie) {         // who comes home as a winner needs no comfort
        co_await Say(Speaker::Narrator, "TutorialDie_Text1");
        co_await Moment();
    }
    tutorialTextIndex(2);
    co_await Say(Speaker::Narrator, "TutorialDie_Text2");
    co_await Press();
    co_await SayText(Speaker::Narrator, "TutorialDie_Text3");
    co_await SendToFire(&IsRosterShown);
    if (IsRosterShown()) {
        Start(EndWithRoster());
        co_await Say(Speaker::Roster, "TutorialDie_Text4");
        co_await Moment();
        co_await Say(Speaker::Roster, "TutorialDie_Text5");
        co_await Press();
        co_await Say(Speaker::Roster, "TutorialDie_Text6");
        co_await Press();
    }
    End();
}

// Who closes it has heard enough.
Routine TutorialDieManager::EndWithRoster() {
    co_await While(&IsRosterShown);
    End();
}

// The gate may have stood open when it began. Then he hears it when he is back.
Routine TutorialDieManager::EndWithCamp() {
    co_await Until(&HasLeftCamp);
    ThisObject().Destroy();
}

void TutorialDieManager::End() {
    tutorialTextIndex(9);
    Silence();
    services.Progression->tutorialDie = 2;
    Completed();
    if (CampExitGuide::CampExitGuideState != CampExitGuide::Done) {
        CampExitGuide::CampExitGuideState = CampExitGuide::Armed;
        CampExitGuide::Show();
    }
    if (IsRosterShown()) services.PlayerSelection->OpenPetTutorial();
    ThisObject().Destroy();
}
