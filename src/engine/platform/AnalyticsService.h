#pragma once

#include <concepts>
#include <variant>

#include "engine/platform/PlatformService.h"

// What a player did, made and sent in one statement. Nothing that fails reaches who sends it.
//
//     AnalyticsEvent("EnemyKilled").With("EnemyType", Name(enemy.enemyType)).With("IsBoss", enemy.IsBoss).Send();
struct AnalyticsEvent {
    using Value = std::variant<std::string, std::int64_t, double>;
    enum When { Online, Always };

    explicit AnalyticsEvent(const char* name) : name(name) {}
    // The service gets each of these as a text. What isn't known is left out.
    AnalyticsEvent& With(const char* parameter, std::string_view value, bool isKnown = true);
    AnalyticsEvent& With(const char* parameter, int value, bool isKnown = true) { return With(parameter, std::to_string(value), isKnown); }
    AnalyticsEvent& With(const char* parameter, double value, bool isKnown = true);  // with two decimals
    AnalyticsEvent& With(const char* parameter, std::same_as<bool> auto value) { return With(parameter, std::string_view(value ? "true" : "false")); }
    void Send(When when = Online) const;

    const char* name;
    std::vector<std::pair<const char*, Value>> parameters;  // by literals
};

// Takes note of what players do.
class AnalyticsService : public PlatformService {
public:
    AnalyticsService() : PlatformService("AnalyticsService") {}
    virtual bool IsReady() const = 0;
    virtual void Record(const AnalyticsEvent& event) = 0;  // throws when it can't

    // One event a line in a file of the folder, which never grows large.
    static std::shared_ptr<AnalyticsService> Embedded(const std::string& folder);
};
