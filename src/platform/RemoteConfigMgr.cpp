#include "platform/RemoteConfigMgr.h"

#include "engine/platform/Platform.h"

COMPONENT(RemoteConfigMgr);

constexpr std::size_t kMaxLogSize = 16382;
constexpr const char* machineKey = "Arcade_OnOff";

// False without a network, among others: then the values stay as they are.
static Task<bool> Succeeds(Task<> task) {
    try {
        co_await task;
    } catch (const std::exception&) {
        co_return false;
    }
    co_return true;
}

Task<> RemoteConfigMgr::Load() {
    const auto service = Platform::configuration;
    if (!service) co_return;
    const Task<> defaults = service->SetDefaults({{"propertyname_string", "default local string"}, {"propertyname_int", 1}, {"propertyname_float", 1.0}, {machineKey, true}});
    const Task<> fetch = service->Fetch(0);
    if (co_await Succeeds(defaults)) Log("RemoteConfig configured and ready!");
    if (co_await Succeeds(fetch)) {
        Log("Fetch completed successfully!");
        arcadeMachinePowerOn = service->GetBool(machineKey);
    } else {
        Log(fetch.IsCancelled() ? "Fetch canceled." : "Fetch encountered an error.");
    }

    const auto last = service->Last();
    switch (last.status) {
    case FetchStatus::Pending: Log("Latest Fetch call still pending."); break;
    case FetchStatus::Throttled: Log("Fetch throttled until " + last.throttledUntil.Text("%Y-%m-%d %H:%M:%S")); break;
    case FetchStatus::Failure: Log("Fetch failed for unknown reason"); break;
    case FetchStatus::Success:
        if (co_await Succeeds(service->Activate())) Log("Remote data loaded and ready (last fetch time " + last.time.Text("%Y-%m-%d %H:%M:%S") + ").");
    }
}

void RemoteConfigMgr::Log(const std::string& line) {
    logText += line + "\n";
    while (logText.size() > kMaxLogSize) logText.erase(0, logText.find('\n') + 1);
}
