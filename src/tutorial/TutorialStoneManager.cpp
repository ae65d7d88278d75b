#include "tutorial/TutorialStoneManager.h"

#include "characters/Player.h"
#include "dungeon/GridManager.h"
#include "engine/Clock.h"
#include "flow/GameManager.h"
#include "meta/Infomation.h"
#include "tutorial/TutorialClearManager.h"
#include "ui/PagedPopup.h"
#include "ui/UIManager.h"

COMPONENT(TutorialStoneManager);

void TutorialStoneManager::OnFirstFrame() {
    if (Infomation::tutorialStone == 1) ThisObject().Destroy();
}

void TutorialStoneManager::Tutorial() {
    if (!teaching.IsRunning()) teaching = Start(Teach());
}

// The room is clear, and nothing else asks for him: neither a fallen boss nor who speaks of that, nor whom he frees.
static bool HasTime() {
    const Map& room = *services.Grid->curMap;
    const bool isTriumph = services.Game->CurPlayer()->IsImmotal || (services.TutorialClear && services.TutorialClear->tutorialTextIndex() != 0);
    return room.IsWon() && !isTriumph && !services.Grid->npcCage && services.Game->FloorStart() && !services.Ui->HasOpenPopup() && !Lesson::IsSpeaking();
}

Routine TutorialStoneManager::Teach() {
    constexpr float breath = 0.6f;  // s
    for (double since = Clock::time; Clock::time < since + breath; co_await NextFrame)
        if (!HasTime()) since = Clock::time;
    const Ref<StonePages> pages = &services.Ui->Get<StonePages>();
    pages->Show();
    co_await While([pages] { return IsShown(&pages->ThisObject()); });
    Infomation::tutorialStone = 1;
    ThisObject().Destroy();
}
