#include "services/RemoteConfigMgr.h"

#include "engine/services/Platform.h"

COMPONENT(RemoteConfigMgr);

constexpr std::size_t kMaxLogSize = 16382;
constexpr const char* machineKey = "Arcade_OnOff";

Task<> RemoteConfigMgr::Load() {
    const auto service = Platform::configuration;
    if (!service) co_return;
    const Task<> defaults = service->SetDefaults({{"propertyname_string", "default local string"}, {"propertyname_int", 1}, {"propertyname_float", 1.0}, {machineKey, true}});
    const Task<> fetch = service->Fetch(0);
    co_await defaults;
    Log("RemoteConfig configured and ready!");
    try {
        co_await fetch;
        Log("Fetch completed successfully!");
        arcadeMachinePowerOn = service->GetBool(machineKey);
    } catch (const CancelledError&) {
        Log("Fetch canceled.");
    } catch (const std::exception&) {
        Log("Fetch encountered an error.");
    }

    const auto last = service->Last();
    switch (last.status) {
    case FetchStatus::Pending: Log("Latest Fetch call still pending."); break;
    case FetchStatus::Throttled: Log("Fetch throttled until " + last.throttledUntil.Text("%Y-%m-%d %H:%M:%S")); break;
    case FetchStatus::Failure: Log("Fetch failed for unknown reason"); break;
    case FetchStatus::Success:
        co_await service->Activate();
        Log("Remote data loaded and ready (last fetch time " + last.time.Text("%Y-%m-%d %H:%M:%S") + ").");
    }
}

void RemoteConfigMgr::Log(const std::string& line) {
    logText += line + "\n";
    while (logText.size() > kMaxLogSize) logText.erase(0, logText.find('\n') + 1);
}
