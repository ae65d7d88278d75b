#pragma once

#include "data/InventoryItem.h"
#include "data/NPCTypes.h"
#include "framework/Managers.h"

// What the people of the camp ask for their next level. Nobody can rise yet, so they all stay at the first.
class NPCManager : public Singleton<NPCManager> {
public:
    int NPCLevel(NPCType) const { return 0; }
    const NPCLevelUpMaterialData* LevelUpData(NPCType npc, int level) const;  // null: this one has no such level
};
