#pragma once

#include "data/ArcadeWaveTypes.h"
#include "engine/Records.h"

// What a buff between waves is worth, by its grade. The numbers go into its text, too; a grade without any is never offered.
struct ArcadeWaveBuffData {
    FIELD(std::vector<int>, bronze, {});
    FIELD(std::vector<int>, silver, {});
    FIELD(std::vector<int>, master, {});
    const std::vector<int>& Of(int grade) const { return grade == 0 ? bronze : grade == 1 ? silver : master; }
};

// One that is offered or was taken.
struct ArcadeWaveBuff {
    ArcadeWaveBuffType buffType = ArcadeWaveBuffType::Total;
    int level = 0;                  // its grade: bronze, silver, master
    const std::vector<int>& Values() const { return RecordOf<ArcadeWaveBuffData>(Name(buffType)).Of(level); }
    bool operator==(const ArcadeWaveBuff&) const = default;
};
