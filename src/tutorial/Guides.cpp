#include "tutorial/Guides.h"

#include "data/ItemTypes.h"
#include "data/PlayerTypes.h"
#include "engine/Asset.h"
#include "engine/Engine.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "ui/CampNews.h"

COMPONENT(Guides);

void Guides::OnCreated() {
    if (areOn) Assets::Template("Guides").Copy(&ThisObject());
}

void Guides::Pass(int tutorial) {
    const bool isSkipped(services.Inventory);
    const int heard = std::max(tutorial, Store::GetInt("Tutorial"));  // nobody hears the same again
    const std::pair<const char*, int> values[] = {{"Tutorial", heard}, {"TutorialClear", 1}, {"TutorialDie", 2}, {"TutorialBattle", 1}, {"TutorialSkip", 1},
                                                  {"SelectedStage", 1}, {"NPCEscape_DungeonMaster", 1}, {"DungeonMasterDialogIndex", -1}};
    for (auto& [key, value] : values)
        if (isSkipped || !Store::Has(key)) Store::SetInt(key, value);
    OpenFirstHeroes();
    if (isSkipped) services.Inventory->SetItem(InventoryItemType::SilverKey, std::max(3, services.Inventory->GetItemCount(InventoryItemType::SilverKey)));
    else if (!Store::Has("Inventory")) Store::SetText("Inventory", "SilverKey_3;Hourglass_3");
}

void Guides::OpenFirstHeroes() {
    for (PlayerType hero : {PlayerType::Archer, PlayerType::SwordMan, PlayerType::Magician, PlayerType::Theif})
        if (!Infomation::IsOpen(hero)) Infomation::playerUnlock[hero] = 1;
}

static const AtStart begin(AtStart::BeforeFirstScene, [] {
    if (Guides::areOn) return;
    if (!Store::Has("Tutorial")) Guides::Pass(5);
    if (!Store::Has("NoticeDate")) NoticePanel::NoticeDate = DateTime::Latest();  // or the day's advice lies over every program's camp
});
