#include "meta/AlterManager.h"

#include "engine/Store.h"

COMPONENT(AlterManager);

void AlterManager::UnlockSynergy(SynergyType type) {
    if (synergyUnlock[type] > 0) return;
    synergyUnlock[type] = 1;
    Store::SetInt("SynergyUnlock_" + std::string(Name(type)), 1);
}
