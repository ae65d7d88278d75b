/*
 * Runs functions for a caller and turns their errors into log entries, and checks values with a
 * warning when they fail. The SafeExecute templates in the header wrap their function in a lambda
 * and pass it through the versions here, so after a caught error they return their default value.
 * Nothing is kept between calls.
 */
#include "framework/CodeStyleGuide.h"

#include <fmt/format.h>

#include "engine/Error.h"
#include "framework/Logger.h"

void CodeStyleGuide::CodeQuality::SafeExecute(const std::function<void()>& action, std::string_view context,
                                              std::string_view operation) {
    try {
        if (action) action();
    } catch (...) {
        Logger::Error(fmt::format("Error in {}: {}", operation, MessageOf(std::current_exception())), context);
    }
}

bool CodeStyleGuide::CodeQuality::ValidateRange(float value, float min, float max, std::string_view valueName,
                                                std::string_view context) {
    // Both bounds belong to the range. NaN fails the comparisons and is reported too.
    if (value >= min && value <= max) return true;
    Logger::Warning(fmt::format("Value out of range: {} = {}, expected range: [{}, {}]", valueName, value, min, max), context);
    return false;
}

bool CodeStyleGuide::CodeQuality::ValidateString(std::string_view text, std::string_view stringName, std::string_view context) {
    // Only emptiness counts; a string of blanks passes.
    if (!text.empty()) return true;
    Logger::Warning(fmt::format("Empty or null string: {}", stringName), context);
    return false;
}

// Unlike the CodeQuality version, this lets an exception not derived from std::exception through
// to the caller.
void CodeStyleGuide::ErrorHandling::SafeExecute(const std::function<void()>& action, std::string_view actionName,
                                                std::string_view context) {
    try {
        if (action) action();
    } catch (const std::exception& error) {
        Logger::Exception(error, fmt::format("{} - {}", context, actionName));
    }
}
