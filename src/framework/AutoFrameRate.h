#pragma once

#include "engine/Component.h"

ENUM(DevicePerformanceTier, Auto, LowerQuartile, MidRange);

// Chooses how many frames a second the game shows, and how good they look, by what the device can do. One of them is in
// charge at a time; a primary one takes over from one that is not.
class AutoFrameRate : public Component {
public:
    FIELD(DevicePerformanceTier, performanceTier, DevicePerformanceTier::Auto);
    FIELD(int, lowerQuartileTarget, 30);  // frames a second
    FIELD(int, midRangeTarget, 60);
    FIELD(int, lowerQuartileMemoryThresholdMb, 4096);
    FIELD(int, lowerQuartileProcessorThreshold, 4);
    FIELD(int, lowerQuartileQualityLevel, 0);
    FIELD(int, midRangeQualityLevel, 1);
    FIELD(bool, isPrimaryController, false);

    void OnEnabled() override;
    void OnFirstFrame() override;
    void OnDisabled() override;
    void OnLowMemory() override;

    int ConfiguredTarget() const { return configuredTarget; }
    void SetThermalFallback(bool enabled);

private:
    bool TryAcquireFramePolicy();
    void ReleaseFramePolicy();
    bool OwnsFramePolicy() const { return owner.Id() == Id(); }
    DevicePerformanceTier ResolveTier() const;
    void ApplyQualityLevel(DevicePerformanceTier resolvedTier) const;
    void ApplyTargetFrameRate();

    static inline Ref<AutoFrameRate> owner;
    bool thermalFallback = false, lowMemoryFallback = false;
    int configuredTarget = 0;
};
