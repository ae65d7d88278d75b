#pragma once

#include <functional>
#include <string>
#include <string_view>

// Guarded calls: an error in them is logged, and the caller goes on. An empty function is none.
struct CodeStyleGuide {
    struct CodeQuality {
        // Logs "Error in LoadAchievement: no network".
        static void SafeExecute(const std::function<void()>& action, std::string_view context, std::string_view operation);
        template <class T>
        static T SafeExecute(const std::function<T()>& function, std::string_view context, std::string_view operation,
                             std::type_identity_t<T> defaultValue) {
            SafeExecute([&] { if (function) defaultValue = function(); }, context, operation);
            return defaultValue;
        }

        // Whether the value is as it should be; else a warning says so.
        static bool ValidateRange(float value, float min, float max, std::string_view valueName, std::string_view context);
        static bool ValidateString(std::string_view text, std::string_view stringName, std::string_view context);
    };

    struct ErrorHandling {
        // Logs the exception under the context "Player - Attack".
        static void SafeExecute(const std::function<void()>& action, std::string_view actionName, std::string_view context);
        template <class T>
        static T SafeExecute(const std::function<T()>& method, std::type_identity_t<T> defaultValue,
                             std::string_view methodName, std::string_view context) {
            SafeExecute([&] { if (method) defaultValue = method(); }, methodName, context);
            return defaultValue;
        }
    };
};
