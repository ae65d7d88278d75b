#include "platform/CrashManager.h"

#include "engine/platform/Platform.h"
#include "framework/Debug.h"
#include "platform/ProgressionFunnel.h"

COMPONENT(CrashManager);

void CrashManager::OnFirstFrame() { Start(Initialize()); }

Routine CrashManager::Initialize() {
    while (!Platform::isOnline) co_await NextFrame;
    try {
        if (!Platform::cloud) throw Error("this device has none");
        CloudStatus status = co_await Platform::cloud->Prepare();
        if (status != CloudStatus::Available) Log::Warning("the cloud services are not available: " + std::string(Name(status)));
        else ProgressionFunnel::AnalyticsReady = Platform::cloud->IsReady();
    } catch (const std::exception& error) {
        Debug::LogWarning(std::string("[CrashManager] the cloud services did not start: ") + error.what());
    }
}
