#pragma once

#include <cstdio>
#include <string>
#include <vector>

// Lines for developers, from any thread. They go to standard error, since a program that plays reads standard output.
class Log {
public:
    static void Info(const std::string& text);
    static void Warning(const std::string& text);
    static void Error(const std::string& text);
    static void Write(const std::string& line);  // as it stands
    static inline std::FILE* file = stderr;

    // The first hundred exceptions, for those who ask whether a run was clean. Main thread only.
    static void NoteException(std::string text);
    static inline std::vector<std::string> exceptions;
};
