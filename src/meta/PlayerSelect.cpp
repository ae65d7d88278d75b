#include "meta/PlayerSelect.h"

#include "characters/Player.h"
#include "data/Infomation.h"
#include "flow/GameManager.h"
#include "meta/PriestManager.h"
#include "services/ProgressionFunnel.h"
#include "tutorial/TutorialDieManager.h"

COMPONENT(PlayerSelect);

constexpr int guideToSpending = 9;  // the first guide's text that leads here

bool PlayerSelect::MaySpend() const { return !services.TutorialDie || services.TutorialDie->tutorialTextIndex == guideToSpending; }

void PlayerSelect::OpenPanel() {
    SelectPlayer(services.Game->selectedPlayerType);
    tempSelectPetType = services.Game->selectedPetType;
    ProgressionFunnel::RecordCurrent("hero_panel_opened");
}

void PlayerSelect::SelectPlayer(PlayerType hero) {
    tempSelectPlayerType = hero;
    tempSelectPlayerSkin = services.Progression->playerSkin[hero];
}

void PlayerSelect::SelectPlayer() {
    Infomation& profile = *services.Progression;
    const PlayerType hero = tempSelectPlayerType;
    if (profile.playerUnlock[hero] < 1) return;
    if (profile.OwnsSkin(hero, tempSelectPlayerSkin)) profile.SetSkin(hero, tempSelectPlayerSkin);
    tempSelectPlayerSkin = profile.playerSkin[hero];
    services.Game->SwitchPlayer(hero);
    ProgressionFunnel::RecordCurrent("hero_selected", Name(hero));
    services.Priest->BlessInit();
}

void PlayerSelect::Show(const HeroGain& gain) {
    if (gain.hero == services.Game->selectedPlayerType) services.Game->CurPlayer()->Init();
    // STAND-IN: no page tells yet what he got.
}
