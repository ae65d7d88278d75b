#include "tutorial/CampExitGuide.h"

#include "dungeon/Gate.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapLobby.h"
#include "engine/Clock.h"
#include "platform/ProgressionFunnel.h"
#include "tutorial/Lesson.h"
#include "ui/UIManager.h"

COMPONENT(CampExitGuide);

static void Note(int index, const char* action) { ProgressionFunnel::Record("tutorial", "CampExit", index, action, -1); }

void CampExitGuide::Show() { services.Ui->Get<CampExitGuide>().ThisObject().SetActive(true); }

Routine CampExitGuide::Watch() {
    Note(0, "reached");
    Ref<Object> hand;
    bool wasShown = false;
    for (; !services.Grid->curMap || services.Grid->IsAtHome(); co_await NextFrame) {
        const auto camp = services.Grid->curMap.As<MapLobby>();
        const bool isCovered = services.Ui->HasOpenPopup() || services.Ui->Holds(Act::Steps);  // also by one that still closes
        const bool isShown = camp && camp->exitGate && !isCovered && !Lesson::IsSpeaking() && Clock::timeScale > 0;
        if (isShown && !hand) {
            hand = &PointingHand(camp->exitGate->ThisObject(), &camp->ThisObject());
            Note(1, "reached");
        }
        if (hand) hand->SetActive(isShown);
        hint->SetActive(isShown);
        if (std::exchange(wasShown, isShown) != isShown) ProgressionFunnel::RecordCurrent(isShown ? "camp_guide_shown" : "camp_guide_hidden");
    }
    CampExitGuideState = Done;
    Note(2, "completed");
    if (hand) hand->Destroy();
    ThisObject().SetActive(false);
}
