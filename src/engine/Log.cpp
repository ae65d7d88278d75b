#include "engine/Log.h"

void Log::Info(const std::string& text) { Write(text); }
void Log::Warning(const std::string& text) { Write("warning: " + text); }
void Log::Error(const std::string& text) { Write("error: " + text); }
void Log::Write(const std::string& line) { std::fprintf(file, "%s\n", line.c_str()); }

void Log::NoteException(std::string text) {
    if (exceptions.size() < 100) exceptions.push_back(std::move(text));
}
