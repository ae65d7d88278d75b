#pragma once

#include "composition/Managers.h"

// Artifacts and stones: owned, worn and being crafted.
// STAND-IN: has no more than others call so far.
class ArtifactManager : public Singleton<ArtifactManager> {
public:
    void AddArtifact(int) {}                  // by its number: 0 to 3 are pieces, 4 to 7 whole
    void AddStone(int, int) {}                // A to H, and its level
    float stoneGoldPlusRate = 0;
    void Init() {}                            // works out what follows, for the current hero
    void ArtifactEffect(int, float) {}        // shows an artifact's icon, by its number, at this x

    std::array<int, 8> Artifact{};            // owned of each kind; from the fifth on, its better forms
    void KeepRun() { atFire = Artifact; }
    void RestoreRun() { Artifact = atFire, Init(); }

    // What is worn adds to the hero.
    int artifactAttack = 0, artifactShield = 0, artifactDefenseRate = 0, stoneAttack = 0, stoneShield = 0;
    float artifactMoveSpeed = 0, stoneMoveSpeed = 0, stoneDefenseRate = 0, stoneVampireRate = 0, stoneBossDamageRate = 0;
    float stoneAttackSpeed = 1;               // factor
    bool isArtifact4 = false;                 // may bring the hero back
    float artifactReviveRate = 0;             // percent
    bool isArtifact1 = false;                 // may turn a struck foe to stone
    bool isArtifact3 = false;                 // may let a dark slash loose
    float artifactDarkSlashRate = 0;          // percent
    bool isArtifact2 = false;                 // may give a blow back
    float artifactReflectRate = 0;            // percent

private:
    std::array<int, 8> atFire{};
};
