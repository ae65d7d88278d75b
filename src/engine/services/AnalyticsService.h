#pragma once

#include <variant>

#include "engine/services/PlatformService.h"

struct AnalyticsEvent {
    using Value = std::variant<std::string, std::int64_t, double>;
    std::string name;
    std::vector<std::pair<std::string, Value>> parameters;
};

// Takes note of what players do.
class AnalyticsService : public PlatformService {
public:
    virtual bool IsReady() const = 0;
    virtual void Record(AnalyticsEvent event) = 0;  // throws when it can't

    // One event a line in a file of the folder, which never grows large.
    static std::shared_ptr<AnalyticsService> Embedded(const std::string& folder);
};
