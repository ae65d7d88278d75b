#include "data/Infomation.h"
#include "dungeon/GridManager.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"
#include "save/UserDataManager.h"
#include "services/ProgressionFunnel.h"

// Every end of a run leads back to the camp: the game scene is loaded anew.

void TransitionManager::GoToLobby(bool isClear) { ReturnToLobby(isClear, "result_camp_requested"); }
void TransitionManager::LobbyArrived() { isClick = false; }

void TransitionManager::ReturnToLobby(bool isClear, const std::string& resultAction) {
    if (!isOpen || std::exchange(isClick, true)) return;
    GameManager& game = *services.Game;
    Infomation& profile = *services.Progression;
    game.checkPointMap = nullptr;
    if (!isClear) {
        ProgressionFunnel::RecordCurrent(resultAction);
        if (profile.tutorialDie == 0) {
            profile.tutorialDie = 1;
        } else {
            for (NPCType npc : {NPCType::Shaman, NPCType::DarkShaman})
                if (profile.npcEscape[npc] == 0) profile.npcEscape[npc] = 1;
            if (services.Grid->selectedStage > 0) ArcadeManager::Unlock(ArcadeMode::RandomAlterPalace);
        }
    }
    if (profile.AutoSave()) services.UserData->AutoSave();
    game.LoadScene("Game", isClear);
    game.stageEnd = false;
}

// STAND-IN: what the run brought is shown before the way back.
Routine TransitionManager::BeginResultPresentation() {
    services.Game->stageEnd = true;
    services.Game->ScreenFadeOut();
    co_await Seconds(1);
    isOpen = true;
    GoToLobby(false);
}

Routine TransitionManager::CloseEndScreen(bool) {
    isOpen = false;
    co_return;
}
