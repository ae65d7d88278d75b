#pragma once

#include <string>
#include <vector>

// Tells what a camp fire keeps of a run, and what comes back from it. Each dump replaces the lines of the last one.
class CandleReviveDebugHelper {
public:
    static void LogCheckPointSave();
    static void LogBeforeReset();
    static void LogAfterReset();
    static void LogCandleReviveStart();
    static void LogCheckPointInitComplete();
    static void LogAbyssMiddleSave();
    static void PrintFullStatus();

    static inline std::vector<std::string> lines;
};
