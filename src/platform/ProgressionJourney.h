#pragma once

#include <cstdint>
#include <deque>
#include <set>
#include <string>

#include "engine/platform/AnalyticsService.h"

// One player's way through the launches of the game and its runs. What must survive the process is the State; what he does
// becomes events, each with all that is known at that moment.
class ProgressionJourney {
public:
    struct Snapshot {
        int Schema = 2;
        std::string CohortDate, CohortKind, CohortVersion;  // of the player's first launch: "2025-03-01", "existing", "1.2"
        std::int64_t LaunchNumber = 0, RunNumber = 0;
        std::string LaunchId, LaunchEnd;                    // "open", "backgrounded" or "quit_callback"
        std::int64_t LastUtcMs = 0;                         // of the newest event
        std::string Area = "app", Step = "launch";          // where he is
        int Index = -1;
        std::string RunId, RunMode, RunState = "none", RunOutcome, RunStep;  // "none", "active", "suspended" or "ended"
        int RunFloor = -1;
        std::int64_t RunStartedUtcMs = 0;
        std::string CheckpointToken, CheckpointRunId;       // the run that can be taken up again
    };

    ProgressionJourney(const std::string& saved, bool isKnownPlayer);  // begins anew when nothing is saved, or it can't be read
    std::string Text() const;

    void Record(std::string_view area, std::string_view step, int index, std::string_view action, int previousIndex = -1, std::string_view detail = {});
    bool StageMilestone(std::string_view action, std::string_view detail);
    void EnterStage(const std::string& step, int floor, const std::string& mode, bool isDungeon, bool isLobby, bool isCheckpoint,
                    const std::string& checkpointToken);
    void SaveCheckpoint(const std::string& token);
    void ResumeMemoryCheckpoint();
    void Result(const std::string& reason);
    void EndRun(const std::string& reason);
    void SceneExit(bool isClear);
    void Lifecycle(bool isPaused);
    void Quit();

    Snapshot State;
    std::deque<AnalyticsEvent> pending;

private:
    bool IsActive() const { return State.RunState == "active"; }
    double Gap() const;  // s, since the newest event
    void Emit(std::string_view area, std::string_view step, int index, std::string_view action, int previousIndex = -1,
              std::string_view detail = {}, double gap = 0);
    void EmitOfRun(std::string_view action) { Emit("stage", State.RunStep, State.RunFloor, action); }

    std::string previousLaunchId, previousLaunchEnd = "none";
    bool isPaused = false, hasQuit = false;
    std::int64_t eventSequence = 0;
    std::set<std::string, std::less<>> stageMilestones;
};
