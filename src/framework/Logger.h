#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Enum.h"

ENUM(LogLevel, Debug, Info, Warning, Error, Critical);

// What game code reports: one line each, with time, level and the class or feature it comes from. The last 200 lines are
// kept. Messages are data, never formats. Levels below Warning are never written.
class Logger {
public:
    static void Log(LogLevel level, std::string_view message, std::string_view context = {});
    static void Debug(std::string_view message, std::string_view context = {}) { Log(LogLevel::Debug, message, context); }
    static void Info(std::string_view message, std::string_view context = {}) { Log(LogLevel::Info, message, context); }
    static void Warning(std::string_view message, std::string_view context = {}) { Log(LogLevel::Warning, message, context); }
    static void Error(std::string_view message, std::string_view context = {}) { Log(LogLevel::Error, message, context); }
    static void Critical(std::string_view message, std::string_view context = {}) { Log(LogLevel::Critical, message, context); }
    static void Exception(const std::exception& exception, std::string_view context = {});

    static void Gameplay(std::string_view message, std::string_view context = {});
    static void Network(std::string_view message, std::string_view context = {});
    static void Performance(std::string_view message, std::string_view context = {});
    static void UI(std::string_view message, std::string_view context = {});

    static LogLevel CurrentLogLevel();
    static void CurrentLogLevel(LogLevel level);
    static std::vector<std::string> LogHistory();                         // oldest first
    static std::vector<std::string> GetFilteredHistory(LogLevel level);   // of this level alone
    static void ClearHistory();
    static void ResetRuntimeState();
};
