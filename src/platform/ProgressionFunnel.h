#pragma once

#include <string>
#include <string_view>

struct AnalyticsEvent;
class ProgressionJourney;

// Records how far players come: where this one is, and what he just did. Whoever knows it tells it in one line, which never
// throws, and needs no network. It is stored with the frame, and sent by Analytics.
class ProgressionFunnel {
public:
    static void Record(std::string_view area, std::string_view step, int index, std::string_view action, int previousIndex);
    static void RecordCurrent(std::string_view action, std::string_view detail = {});   // where the player is now
    static void StageMilestone(std::string_view action, std::string_view detail = {});  // once in each room

    // A run, from its first room to its end, also over a restart of the game
    static void EnterStage(const std::string& step, int floor, const std::string& mode, bool isDungeon, bool isLobby, bool isCheckpoint);
    static void CheckpointSaved();         // the player may go on from here another day
    static void ResumeMemoryCheckpoint();  // he goes on at its last fire
    static void Result(const std::string& reason);  // it was lost: "death", "give_up"
    static void EndRun(const std::string& reason);  // or won: "clear"
    static void SceneExit(bool isClear);

    static void RecordLifecycle(bool isPaused);
    static void Quit();

    static void Persist();
    static inline bool AnalyticsReady = false;  // its events can be sent
    static const AnalyticsEvent* Peek();        // the oldest that wasn't sent, or none
    static void Acknowledge(const AnalyticsEvent* event);
    static std::string CheckpointToken();       // which run lies in the store; empty: none
};
