#pragma once

#include "data/OfferTypes.h"
#include "engine/Records.h"

// A skin of a hero. The first one is always owned.
struct PlayerSkinData {
    FIELD(std::string, name);
    FIELD(int, price, 0);
};

// What a hero's record says beside its numbers: its skins, and the passive blessings that plus levels offer.
struct PlayerProgressData {
    FIELD(std::vector<PlayerSkinData>, skinDatas, {});
    FIELD(std::vector<AlterType>, passiveAlterA, {});
    FIELD(std::vector<AlterType>, passiveAlterB, {});
};
