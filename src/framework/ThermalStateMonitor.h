#pragma once

#include "framework/AutoFrameRate.h"

// Slows the frame rate beside it down while the device is hot.
class ThermalStateMonitor : public Component {
public:
    FIELD(float, pollIntervalSeconds, 10);
    FIELD(int, coolSamplesToRecover, 3);

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void CheckThermalState();

private:
    Routine Poll();
    int ReadPlatformThermalState();
    void ApplyFallback(bool enabled);

    Ref<AutoFrameRate> autoFrameRate;
    int consecutiveCoolSamples = 0;
    bool fallbackApplied = false, platformReadFailureLogged = false;
};
