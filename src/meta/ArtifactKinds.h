#pragma once

#include <variant>

#include "data/ArtifactData.h"
#include "engine/Math.h"
#include "meta/ArtifactManager.h"

// A number of the hero's that is raised, by its text and its picture. A share is told in percent.
struct RaisedStat {
    const char *text, *picture;
    enum Unit { Points, Percent, Share } unit;
};

struct StoneKind {
    RaisedStat stat;
    float ArtifactData::*perLevel;
    std::variant<int ArtifactStats::*, float ArtifactStats::*> field;
    Color glow;                                   // at its highest level
};
extern const std::array<StoneKind, ArtifactManager::stones> stoneKinds;

// What an artifact does at a level; at 0, as long as there are only pieces of it.
struct ArtifactGift {
    float adds = 0;                               // to its stat
    float chance = 0, strength = 0;               // %, of what only a whole one does; seconds, times or percent
};
struct ArtifactKind {
    RaisedStat stat;
    ArtifactGift (*giftAt)(const ArtifactData& data, int level);
};
extern const std::array<ArtifactKind, ArtifactManager::artifacts> artifactKinds;
