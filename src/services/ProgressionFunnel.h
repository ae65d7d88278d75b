#pragma once

#include <string_view>

// Records how far players come.
// STAND-IN: has no more than others call so far.
class ProgressionFunnel {
public:
    static void Record(std::string_view, std::string_view, int, std::string_view, int) {}  // area, step, its index, an action, the index before
    static void RecordCurrent(std::string_view, std::string_view = {}) {}  // an action, and a detail, where the player is now
    static void EnterStage(std::string_view, int, std::string_view, bool, bool, bool) {}  // step, floor, mode, dungeon, camp, checkpoint
    static void SceneExit(bool) {}
    static void Result(std::string_view) {}  // a run was lost: "death", "give_up"
    static void EndRun(std::string_view) {}  // or won: "clear"
    static void ResumeMemoryCheckpoint() {}  // it goes on at its last fire
    static inline bool AnalyticsReady = false;  // its events can be sent
};
