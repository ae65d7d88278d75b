#pragma once

#include "composition/Managers.h"
#include "data/InterfaceTypes.h"
#include "engine/Saved.h"

// Counts what the player achieves, and reports it to the games service.
// STAND-IN: has no more than others call so far.
class AchieveManager : public Singleton<AchieveManager> {
public:
    static inline Saved<int> savedPlayTimer{"PlayTimer"}, playTimeHour{"PlayTimeHour"};
    float playTimer = static_cast<float>(savedPlayTimer);  // s, below an hour
    static inline SavedTable<Achieve, int> AchieveCount{"AchieveCount_"};
    void AchieveCountSet(Achieve what, int count) { AchieveCount[what] = count; }
    void AchieveCountAdd(Achieve, int) {}
    void LoadAchievemenet() {}  // from the games service, after a sign-in
};
