#include "meta/AlterManager.h"

#include "data/EffectPolicies.h"
#include "engine/Random.h"
#include "engine/Store.h"

COMPONENT(AlterManager);

AlterType AlterManager::Draw(const std::function<bool(AlterType)>& isEligible) const {
    return AlterCandidateSelector::TrySelect(notBanAlterList, isEligible, [](int count) { return Random::Range(0, count); }).value_or(AlterType::Total);
}

void AlterManager::UnlockSynergy(SynergyType type) {
    if (synergyUnlock[type] > 0) return;
    synergyUnlock[type] = 1;
    Store::SetInt("SynergyUnlock_" + std::string(Name(type)), 1);
}
