#include "combat/BuffDebuffManager.h"

#include "meta/AlterManager.h"

// Blessings and synergies, as they are seen when they act, begin and end.

void BuffDebuffManager::Announce(SynergyType synergy) {
    SynergyEffectCenter(synergy);
    SynergyPopUpIconActive(synergy);
    SynergyEffectIcon(synergy);
    services.Alter->UnlockSynergy(synergy);
}

// STAND-IN: they are not seen yet.
void BuffDebuffManager::AlterEffectCenter(AlterType) {}
void BuffDebuffManager::AlterEffectIcon(AlterType) {}
void BuffDebuffManager::SynergyEffectCenter(SynergyType) {}
void BuffDebuffManager::SynergyEffectIcon(SynergyType) {}
void BuffDebuffManager::SynergyPopUpIconActive(SynergyType) {}
void BuffDebuffManager::SynergyPopUpIconInactive(SynergyType) {}
