#pragma once

#include "composition/Managers.h"
#include "data/AlterTypes.h"
#include "data/SynergyTypes.h"
#include "engine/Saved.h"

// The blessings that can be offered, and those that the player owns.
// STAND-IN: has no more than others call so far.
class AlterManager : public Singleton<AlterManager> {
public:
    std::vector<AlterType> notBanAlterList;   // may be offered
    AlterType Draw(const std::function<bool(AlterType)>& isEligible) const;  // one of them; Total if none is
    bool ShuffleAlterCheck(AlterType kind) const { return !Same<ShuffleBanAlterType>(kind); }  // may another one become this?
    void GetNewSpiritAlter(AlterType) {}      // it came with a spirit's gift
    void UnlockSynergy(SynergyType type);     // in the collection, for good
    static inline SavedTable<SynergyType, int> synergyUnlock{"SynergyUnlock_"};  // 1: met before
};
