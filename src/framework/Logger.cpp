#include "framework/Logger.h"

#include <fmt/format.h>

#include <deque>
#include <mutex>

#include "engine/DateTime.h"
#include "engine/Engine.h"
#include "engine/Log.h"

constexpr std::size_t MaxHistorySize = 200;

static LogLevel currentLogLevel = LogLevel::Warning;
static std::mutex historyLock;
static std::deque<std::string> logHistory;

void Logger::Log(LogLevel level, std::string_view message, std::string_view context) {
    if (level < LogLevel::Warning || level < currentLogLevel) return;
    DateTime now = DateTime::Now();
    std::string place = context.empty() ? "" : fmt::format("[{}] ", context);
    std::string line = fmt::format("[{}.{:03}] [{}] {}{}", now.Text("%H:%M:%S"), now.Millisecond(), Name(level), place, message);
    ::Log::Write(line);
    std::lock_guard lock(historyLock);
    logHistory.push_back(std::move(line));
    if (logHistory.size() > MaxHistorySize) logHistory.pop_front();
}

void Logger::Exception(const std::exception& exception, std::string_view context) {
    Error(fmt::format("Exception: {}\nStack Trace: ", exception.what()), context);
    ::Log::NoteException(exception.what());
}

void Logger::Gameplay(std::string_view message, std::string_view context) { Info(fmt::format("[GAMEPLAY] {}", message), context); }
void Logger::Network(std::string_view message, std::string_view context) { Info(fmt::format("[NETWORK] {}", message), context); }
void Logger::Performance(std::string_view message, std::string_view context) { Info(fmt::format("[PERFORMANCE] {}", message), context); }
void Logger::UI(std::string_view message, std::string_view context) { Debug(fmt::format("[UI] {}", message), context); }

LogLevel Logger::CurrentLogLevel() { return currentLogLevel; }
void Logger::CurrentLogLevel(LogLevel level) { currentLogLevel = level; }

std::vector<std::string> Logger::LogHistory() {
    std::lock_guard lock(historyLock);
    return {logHistory.begin(), logHistory.end()};
}

std::vector<std::string> Logger::GetFilteredHistory(LogLevel level) {
    std::vector<std::string> lines = LogHistory();
    std::string tag = fmt::format("[{}]", Name(level));
    std::erase_if(lines, [&](const std::string& line) { return line.find(tag) == line.npos; });
    return lines;
}

void Logger::ClearHistory() {
    std::lock_guard lock(historyLock);
    logHistory.clear();
}

void Logger::ResetRuntimeState() {
    currentLogLevel = LogLevel::Warning;
    ClearHistory();
}

static const AtStart reset(AtStart::ResetStatics, &Logger::ResetRuntimeState);
