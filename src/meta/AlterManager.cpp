#include "meta/AlterManager.h"

#include "data/EffectPolicies.h"
#include "engine/Random.h"

COMPONENT(AlterManager);

AlterType AlterManager::Draw(const std::function<bool(AlterType)>& isEligible) const {
    return AlterCandidateSelector::TrySelect(notBanAlterList, isEligible, [](int count) { return Random::Range(0, count); }).value_or(AlterType::Total);
}

void AlterManager::UnlockSynergy(SynergyType type) {
    if (synergyUnlock[type] == 0) synergyUnlock[type] = 1;
}
