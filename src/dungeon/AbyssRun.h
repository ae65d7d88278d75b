#pragma once

#include "data/OfferTypes.h"
#include "data/SynergyTypes.h"
#include "engine/Saved.h"

// A run through the abyss as its last camp fire left it, beside its stage in GridManager. The player may go on from there
// another day. A word that can't be read is skipped, the rest holds.
struct AbyssRun {
    static inline Saved<std::vector<AlterType>> blessings{"AbyssMiddleSaveAlter"};
    static inline Saved<std::vector<SynergyType>> synergies{"AbyssMiddleSaveSynergy"};
    static inline Saved<std::string> date{"AbyssMiddleSaveDate"};       // shown as it stands
    static inline Saved<int> floor{"AbyssMiddleSaveFloor"};             // passed before the stage
    static inline Saved<std::vector<std::string>> hero{"AbyssMiddleSavePlayerData"};  // who, and his deeds: "KeyMaster;2;1"
};
