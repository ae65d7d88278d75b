#include "engine/Log.h"

#include <cstdio>

void Log::Info(const std::string& text) { std::fprintf(stderr, "%s\n", text.c_str()); }
void Log::Warning(const std::string& text) { std::fprintf(stderr, "warning: %s\n", text.c_str()); }
void Log::Error(const std::string& text) { std::fprintf(stderr, "error: %s\n", text.c_str()); }
