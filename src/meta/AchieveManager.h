#pragma once

#include <set>

#include "data/InterfaceTypes.h"
#include "engine/Saved.h"
#include "engine/Task.h"
#include "framework/Managers.h"

// What the player achieves: a count for each kind, which passes up to six limits. Each one that is passed is a medal, here
// and at the games service ("GetGold3"). A kind that is done at once has one medal and the highest tier. Best times count
// in seconds, 0 for none.
class AchieveManager : public Singleton<AchieveManager> {
public:
    static constexpr int highestTier = 6;

    void AchieveCountAdd(Achieve what, int more);
    void AchieveCountSet(Achieve what, int count);
    static inline SavedTable<Achieve, int> AchieveCount{"AchieveCount_"};

    int TierOf(Achieve what) const;
    int MaxAchieveCount() const;                             // kinds that are at their highest tier

    void LoadAchievemenet();                                 // brings these and those of the games service together

    // ---- The time played ----
    double PlayTime() const;                                 // s
    int PlayTimeHours() const { return static_cast<int>(PlayTime() / 3600); }
    void SavePlayTime();
    void ApplyLoadedPlayTime();                              // what is saved comes from another device now
    static inline Saved<int> playTimer{"PlayTimer"}, playTimeHour{"PlayTimeHour"};  // s of this hour, and whole hours

    void OnCreated() override;
    void OnFirstFrame() override { Start(CountPlayTime()); }
    void OnApplicationFocus(bool isHere) override { if (!isHere) SavePlayTime(); }
    void OnApplicationPause(bool isPaused) override { if (isPaused) SavePlayTime(); }
    void OnDestroyed() override;

private:
    Task<> Reconcile();
    void TakeOver(Achieve what, int tier);                   // which the games service knows already
    void Report(Achieve what);
    Task<> Award(std::string medal);
    Routine CountPlayTime();
    std::set<std::string>& Medals();                         // that the games service has of this player, or is being told of

    std::set<std::string> medals;
    std::string medalsOf;                                    // a player of the games service
    int playTimeTier = 0;                                    // at the games service: hours can't be made up
    double unsaved = 0;                                      // s played since the time was saved
};
