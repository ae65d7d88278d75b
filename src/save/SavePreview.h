#pragma once

#include "data/PlayerTypes.h"
#include "save/SaveRecord.h"
#include "save/StoredForms.h"

// What a player sees of a save before he chooses one: his heroes, how long he has played, and his gold.
//
//     const SavePreview here = PreviewOf(Snapshot());
//     const SavePreview there = PreviewOf(*services.UserData->UserDataPreview());
//     (here.played < there.played ? right : left)->Shine();
struct SavePreview {
    std::vector<PlayerType> heroes;
    PlayedTime played;
    int gold = 0;
};
SavePreview PreviewOf(const SaveRecord& record);  // what can't be read is nothing
