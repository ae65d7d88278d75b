#pragma once

#include <fmt/core.h>

#include "engine/Device.h"
#include "engine/Log.h"
#include "engine/Object.h"
#include "framework/Logger.h"

// What game code says to its developers. Plain logs are only printed; warnings and errors go through the Logger, under
// the name of the object that they are about.
class Debug {
public:
    static bool isDebugBuild() { return Device::facts.isDevelopment; }

    static void Log(const std::string& message) { ::Log::Info(message); }
    template <class... Arguments>
    static void LogFormat(fmt::format_string<Arguments...> format, Arguments&&... arguments) {
        Log(fmt::format(format, std::forward<Arguments>(arguments)...));
    }
    static void LogWarning(std::string_view message, const Ref<Object>& context = {}) { Logger::Warning(message, NameOf(context)); }
    static void LogError(std::string_view message, const Ref<Object>& context = {}) { Logger::Error(message, NameOf(context)); }
    static void LogException(const std::exception& exception, const Ref<Object>& context = {}) {
        Logger::Exception(exception, NameOf(context));
    }

    // A line in the world, for some seconds or the next frame alone.
    static void DrawLine(Vec2 start, Vec2 end, Color color = white, float duration = 0);
    static void DrawRay(Vec2 start, Vec2 dir, Color color = white, float duration = 0) { DrawLine(start, start + dir, color, duration); }

    static void Assert(bool condition) { if (!condition) throw Error(""); }

private:
    static std::string_view NameOf(const Ref<Object>& context) { return context ? std::string_view(context->name) : ""; }
};
