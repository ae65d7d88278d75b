#pragma once

#include "ui/InfoPopup.h"

struct RaisedStat;

// How artifacts and stones are told and shown, wherever that is.
std::string ArtifactPicture(int index);           // 0 to 3: a piece, 4 to 7: whole
std::string StonePicture(int stone);
std::string ArtifactLevel(int level);             // "+1" is the second, as in its name
std::string ArtifactName(int artifact, int level);
std::string ArtifactDoes(int artifact, int level);  // at level 0, what its pieces do
std::string ToldWorth(const RaisedStat& stat, float value);  // "+3", "+2.5%"
InfoPopup::Info ArtifactInfo(int artifact);
InfoPopup::Info StoneInfo(int stone);
std::string StoneName(int stone);
std::string StoneDoes(int stone);                 // with each level
float StoneWorth(int stone);                      // now
