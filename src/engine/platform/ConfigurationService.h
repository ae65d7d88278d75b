#pragma once

#include <variant>

#include "engine/DateTime.h"
#include "engine/Enum.h"
#include "engine/platform/PlatformService.h"

class Nodes;

ENUM(FetchStatus, Pending, Success, Throttled, Failure);

// Values that the makers of the game can change without a new version. What was fetched counts once it is activated,
// and stays active until the next time.
class ConfigurationService : public PlatformService {
public:
    ConfigurationService() : PlatformService("ConfigurationService") {}
    using Value = std::variant<std::string, std::int64_t, double, bool>;
    struct LastFetch {
        FetchStatus status = FetchStatus::Pending;
        DateTime time, throttledUntil;
    };

    virtual Task<> SetDefaults(std::vector<std::pair<std::string, Value>> defaults) = 0;
    virtual Task<> Fetch(double oldest) = 0;  // s; 0 asks the server in any case
    virtual LastFetch Last() const = 0;
    virtual Task<> Activate() = 0;

    virtual Value Get(const std::string& key) const = 0;  // an empty text when it is not known
    bool GetBool(const std::string& key) const;           // false when it is no bool

    // Its server is the node "cloud/configuration".
    static std::shared_ptr<ConfigurationService> Embedded(std::shared_ptr<Nodes> nodes);
};
