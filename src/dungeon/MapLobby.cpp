#include "dungeon/MapLobby.h"

#include "data/NPCTypes.h"
#include "dungeon/Gate.h"
#include "dungeon/PaletteSwapManager.h"
#include "dungeon/RoomExits.h"
#include "dungeon/RoomTitle.h"
#include "flow/DungeonMasterManager.h"
#include "meta/Infomation.h"
#include "world/CampFire.h"
#include "world/SoundManager.h"

COMPONENT(MapLobby);

MapLobby::MapLobby() : Map(MapType::MapLobby) {}

void MapLobby::OnEnabled() {
    services.Sound->BGMPlay();
    NPCInit();
    Start(CampfireOn());
    if (leaderBoard) leaderBoard->SetActive(services.Grid->selectedStage > 0);
}

void MapLobby::OnFirstFrame() {
    services.PaletteSwap->CheckPaletteLobby(*this);
    bool isKnownPlayer = services.Grid->selectedStage > 0;
    ShowThing(arcade, TileTrigger::Arcade, isKnownPlayer);
    ShowThing(chest, TileTrigger::Chest, isKnownPlayer);
    if (trainingDummy) trainingDummy->SetActive(true);
}

void MapLobby::ShowThing(Ref<Object> thing, TileTrigger trigger, bool isShown) {
    if (!thing) return;
    thing->SetActive(isShown);
    NodeRef node = services.Grid->GetNode(thing->Position());
    if (!node) return;
    if (isShown) node->tile->SetTrigger(trigger, thing);
    else if (!node->tile->triggerObj || node->tile->triggerObj == thing) node->tile->SetTrigger(TileTrigger::Empty, nullptr);
}

void MapLobby::NPCInit() {
    for (NPCType npc : All<NPCType>())
        if (auto i = static_cast<std::size_t>(npc); i < npcList.size() && npc != NPCType::Total)
            npcList[i]->SetActive(Infomation::IsFree(npc));
}

Routine MapLobby::CampfireOn() {
    while (!services.Grid->curMap || services.Grid->curMap->CampFireList.empty()) co_await NextFrame;
    for (auto& fire : services.Grid->curMap->CampFireList) fire->FireOn(true);
}

void MapLobby::DoorSetting() {
    if (exitGate) {
        MarkExit(*services.Grid, *exitGate);
        if (exitGate->connectMapIndex == -1) exitGate->connectMapIndex = Int(NeutralMap::LobbyStart), exitGate->connectMapFloor = 0;
    }
    if (abyssDoor) MarkExit(*services.Grid, *abyssDoor);
}

void MapLobby::AbyssDoorSetting() {
    EnterAbyss(*services.Grid);
    if (abyssDoor) abyssDoor->connectMapIndex = Int(NeutralMap::AbyssStart), abyssDoor->connectMapFloor = 0;
}

std::string MapLobby::StageName() { return RoomTitle(RoomText("Camp")); }

std::string MapLobby::StageNameWithDungeonLevel() {
    if (services.Grid->selectedStage == 0) return StageName();
    return RoomTitle(RoomText("Camp"), services.DungeonMaster->DungeonLevel());
}
