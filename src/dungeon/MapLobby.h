#pragma once

#include "dungeon/Map.h"

class Chest;
class Door;
class Gate;

// The camp: every run starts here and returns here.
class MapLobby : public Map {
public:
    MapLobby();
    void OnEnabled() override;
    void OnFirstFrame() override;
    void DoorSetting() override;
    void AbyssDoorSetting();  // the hero goes to the abyss
    std::string StageName() override;
    std::string StageNameWithDungeonLevel() override;

    FIELD(std::vector<Ref<Object>>, npcList, {});  // by NPCType
    FIELD(Ref<Object>, leaderBoard, nullptr);
    FIELD(Ref<Object>, chest, nullptr);
    FIELD(Ref<Object>, arcade, nullptr);
    FIELD(Ref<Object>, campFireBallon, nullptr);   // an offer waits there
    FIELD(Ref<Object>, chestBallon, nullptr);
    FIELD(Ref<Object>, campFirePetTutorialBallon, nullptr);
    FIELD(Ref<Gate>, exitGate, nullptr);
    FIELD(Ref<Door>, abyssDoor, nullptr);
    FIELD(Ref<Object>, dungeonLevelObject, nullptr);
    FIELD(Ref<Object>, trainingDummy, nullptr);

private:
    void NPCInit();
    Routine CampfireOn();
    void ShowThing(Ref<Object> thing, TileTrigger trigger, bool isShown);
};
