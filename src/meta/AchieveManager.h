#pragma once

#include "composition/Managers.h"
#include "data/InterfaceTypes.h"

// Counts what the player achieves, and reports it to the games service.
// STAND-IN: has no more than others call so far.
class AchieveManager : public Singleton<AchieveManager> {
public:
    float playTimer = 0;   // s, below an hour
    int playTimeHour = 0;
    void AchieveCountAdd(Achieve, int) {}
    void LoadAchievemenet() {}  // from the games service, after a sign-in
};
