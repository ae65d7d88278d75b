#include "framework/ThermalStateMonitor.h"

#include "framework/Debug.h"

COMPONENT(ThermalStateMonitor);

constexpr int seriousThermalState = 3;

void ThermalStateMonitor::OnCreated() { autoFrameRate = Beside<AutoFrameRate>(); }
void ThermalStateMonitor::OnEnabled() { Start(Poll()); }

void ThermalStateMonitor::OnDisabled() {
    Stop(NAME(Poll));
    consecutiveCoolSamples = 0;
}

Routine ThermalStateMonitor::Poll() {
    for (;;) {
        CheckThermalState();
        co_await Seconds(pollIntervalSeconds);
    }
}

void ThermalStateMonitor::CheckThermalState() {
    const int state = ReadPlatformThermalState();
    if (state < 0) return;
    if (state >= seriousThermalState) {
        consecutiveCoolSamples = 0;
        ApplyFallback(true);
    } else if (fallbackApplied && ++consecutiveCoolSamples >= coolSamplesToRecover) {
        consecutiveCoolSamples = 0;
        ApplyFallback(false);
    }
}

int ThermalStateMonitor::ReadPlatformThermalState() {
    try {
        return Device::thermalState ? Device::thermalState() : -1;
    } catch (const std::exception& error) {
        if (!std::exchange(platformReadFailureLogged, true))
            Debug::LogWarning(std::string("열 상태 확인을 건너뜁니다: ") + error.what());
        return -1;
    }
}

void ThermalStateMonitor::ApplyFallback(bool enabled) {
    if (enabled == fallbackApplied) return;
    fallbackApplied = enabled;
    if (autoFrameRate) autoFrameRate->SetThermalFallback(enabled);
}
