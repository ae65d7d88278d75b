#include "data/ArcadeTypes.h"
#include "data/NPCTypes.h"
#include "dungeon/GridManager.h"
#include "flow/ArcadeManager.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"
#include "meta/Infomation.h"
#include "platform/ProgressionFunnel.h"
#include "save/UserDataManager.h"

// Every end of a run leads back to the camp: the game scene is loaded anew.

void TransitionManager::GoToLobby(bool isClear) { ReturnToLobby(isClear, "result_camp_requested"); }
void TransitionManager::LobbyArrived() { isClick = isPopup = isLossCounted = false; }

// What a lost run opens
void TransitionManager::CountLoss() {
    if (std::exchange(isLossCounted, true)) return;
    Infomation& profile = *services.Progression;
    if (profile.tutorialDie == 0) {
        profile.tutorialDie = 1;
        return;
    }
    for (NPCType npc : {NPCType::Shaman, NPCType::DarkShaman}) profile.SetFree(npc);
    if (services.Grid->selectedStage > 0) ArcadeManager::Unlock(ArcadeMode::RandomAlterPalace);
}

void TransitionManager::ReturnToLobby(bool isClear, const std::string& resultAction) {
    if (std::exchange(isClick, true)) return;
    GameManager& game = *services.Game;
    game.checkPointMap = nullptr;
    if (!isClear) {
        ProgressionFunnel::RecordCurrent(resultAction);
        CountLoss();
    }
    if (services.Progression->AutoSave()) services.UserData->AutoSave();
    game.LoadScene("Game", isClear);
    game.stageEnd = false;
}
