#pragma once

#include <nlohmann/json_fwd.hpp>

#include "engine/Enum.h"
#include "engine/platform/PlatformService.h"

class Nodes;

ENUM(CloudStatus, Available, Unavailable, UpdateRequired, Disabled, Invalid);

// Users and a database that all of a player's devices share. It must be prepared once before anything else is asked.
class CloudService : public PlatformService {
public:
    CloudService() : PlatformService("CloudService") {}
    virtual bool IsReady() const = 0;
    virtual Task<CloudStatus> Prepare() = 0;

    virtual std::string UserId() const = 0;  // empty while signed out
    virtual Task<std::string> SignIn(std::string serverAccessCode) = 0;  // the user's id

    // Both answer with a node's JSON text, which is "null" when nothing is there. Reading can leave out children whose
    // names come before the first key or after the last.
    virtual Task<std::string> Read(std::string path, std::string firstKey = "", std::string lastKey = "") = 0;

    // Changes a node, or leaves it as it is. The update runs again, on the newest value, until nobody else has changed
    // the node meanwhile.
    using Update = std::function<void(nlohmann::json& node)>;
    virtual Task<std::string> Transaction(std::string path, Update update) = 0;
    static nlohmann::json ServerTime();  // becomes the milliseconds since 1970 when it is committed

    static std::shared_ptr<CloudService> Embedded(std::shared_ptr<Nodes> nodes);
};
