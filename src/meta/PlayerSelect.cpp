#include "meta/PlayerSelect.h"

#include <nlohmann/json.hpp>

#include "characters/Player.h"
#include "data/AlterTypes.h"
#include "data/PetTypes.h"
#include "data/PlayerProgressData.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "engine/Script.h"
#include "flow/GameManager.h"
#include "meta/Infomation.h"
#include "meta/PriestManager.h"
#include "platform/ProgressionFunnel.h"
#include "save/UserDataManager.h"
#include "tutorial/TutorialDieManager.h"
#include "ui/RosterPanel.h"
#include "ui/UIManager.h"

COMPONENT(PlayerSelect);

constexpr int guideToRoster = 4, guideToSpending = 9;  // texts of the first guide

bool PlayerSelect::movable() const { return !services.TutorialDie || Infomation::tutorialDie == 2; }
bool PlayerSelect::MaySpend() const { return !services.TutorialDie || services.TutorialDie->tutorialTextIndex() == guideToSpending; }

void PlayerSelect::OpenPanel() {
    SelectPlayer(services.Game->selectedPlayerType);
    tempSelectPetType = services.Game->selectedPetType;
    if (services.TutorialDie) services.TutorialDie->Done({guideToRoster});
    ProgressionFunnel::RecordCurrent("hero_panel_opened");
    services.Ui->Get<RosterPanel>().Open();
    if (movable()) OpenPetTutorial();  // else the guide does, when it has told of the heroes
}

void PlayerSelect::SelectPlayer(PlayerType hero) {
    tempSelectPlayerType = hero;
    tempSelectPlayerSkin = services.Progression->playerSkin[hero];
}

void PlayerSelect::SelectPlayer() {
    Infomation& profile = *services.Progression;
    const PlayerType hero = tempSelectPlayerType;
    if (!movable() || !Infomation::IsOpen(hero)) return;
    if (profile.OwnsSkin(hero, tempSelectPlayerSkin)) profile.SetSkin(hero, tempSelectPlayerSkin);
    tempSelectPlayerSkin = profile.playerSkin[hero];
    services.Game->SwitchPlayer(hero);
    ProgressionFunnel::RecordCurrent("hero_selected", Name(hero));
    services.Priest->BlessInit();
}

// ---- What he has got ----

void PlayerSelect::Show(const HeroGain& gain) {
    if (gain.hero == services.Game->selectedPlayerType) services.Game->CurPlayer()->Init();
    if (Infomation::AutoSave) services.UserData->AutoSave();
    RosterPanel& page = services.Ui->Get<RosterPanel>();
    if (IsShown(&page.ThisObject())) showing = page.Start(page.Tell(gain));
}

// ---- For programs that play ----

// Those that are open to him and chosen, by name
static nlohmann::json TalentsOf(PlayerType hero) {
    const Infomation& profile = *services.Progression;
    const PlayerProgressData& offered = profile.ProgressData(hero);
    nlohmann::json names = nlohmann::json::array();
    for (auto [index, list] : {std::pair(profile.PassiveAlterA(hero), &offered.passiveAlterA), {profile.PassiveAlterB(hero), &offered.passiveAlterB}})
        if (index >= 0 && index < static_cast<int>(list->size())) names.push_back(Name((*list)[static_cast<std::size_t>(index)]));
    if (profile.SelectedUltimateSkillA(hero)) names.push_back("UltimateA");
    if (profile.SelectedUltimateSkillB(hero)) names.push_back("UltimateB");
    return names;
}

static const ScriptState rosterState([](nlohmann::json& state) {
    const auto roster = services.PlayerSelection;
    if (!roster || !services.Grid || !services.Grid->IsAtHome()) return;
    nlohmann::json heroes, pets = nlohmann::json::array();
    for (PlayerType hero : Kinds<PlayerType>())
        heroes[std::string(Name(hero))] = {{"open", Infomation::IsOpen(hero)}, {"level", Infomation::playerLevel[hero]()}, {"pieces", Infomation::playerPiece[hero]()},
                                           {"plus", Infomation::playerPlusLevel[hero]()}, {"skin", Infomation::playerSkin[hero]()}, {"talents", TalentsOf(hero)}};
    for (PetType pet : Kinds<PetType>())
        if (Infomation::HasPet(pet)) pets.push_back(Name(pet));
    state["roster"] = {{"shown", Name(roster->tempSelectPlayerType)}, {"busy", roster->isGacha()}, {"heroes", heroes}, {"pets", pets}};
});
