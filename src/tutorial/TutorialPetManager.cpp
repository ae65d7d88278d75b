#include "tutorial/TutorialPetManager.h"

#include "dungeon/GridManager.h"
#include "dungeon/MapLobby.h"
#include "meta/Infomation.h"

COMPONENT(TutorialPetManager);

void TutorialPetManager::OnFirstFrame() {
    if (Infomation::tutorialPet == 2) ThisObject().Destroy();
    else Start(Watch());
}

Routine TutorialPetManager::Watch() {
    while (Infomation::tutorialPet < 2 && !TryActivateTutorial()) co_await NextFrame;
}

bool TutorialPetManager::TryActivateTutorial() {
    const auto camp = services.Grid->curMap.As<MapLobby>();
    if (Infomation::petEscape != 1 || Infomation::tutorialPet > 1 || !camp || !camp->campFirePetTutorialBallon) return false;
    Infomation::tutorialPet = 1;
    camp->campFirePetTutorialBallon->SetActive(true);
    return true;
}
