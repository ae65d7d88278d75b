/*
 * Sorts the device into a tier and sets the quality level and target frame rate by it. The static
 * owner decides which component may do so: enabling claims it, the first frame applies the
 * settings, disabling gives it up. Low memory and heat do not change the tier; they only cap the
 * frame rate.
 */
#include "framework/AutoFrameRate.h"

#include "engine/Device.h"

COMPONENT(AutoFrameRate);

void AutoFrameRate::OnEnabled() { TryAcquireFramePolicy(); }
void AutoFrameRate::OnFirstFrame() { if (TryAcquireFramePolicy()) ApplyTargetFrameRate(); }
void AutoFrameRate::OnDisabled() { ReleaseFramePolicy(); }

// For good: a device that ran out of memory once will do so again.
void AutoFrameRate::OnLowMemory() {
    if (!OwnsFramePolicy() || lowMemoryFallback) return;
    lowMemoryFallback = true;
    ApplyTargetFrameRate();
}

void AutoFrameRate::SetThermalFallback(bool enabled) {
    // This call can itself claim a free policy. When the flag stays the same, nothing is applied.
    if (!TryAcquireFramePolicy() || enabled == thermalFallback) return;
    thermalFallback = enabled;
    ApplyTargetFrameRate();
}

bool AutoFrameRate::TryAcquireFramePolicy() {
    if (OwnsFramePolicy()) return true;
    // A present owner yields only to a primary controller, and only if it is not primary itself.
    if (owner && (!isPrimaryController || owner->isPrimaryController)) return false;
    owner = this;
    return true;
}

void AutoFrameRate::ReleaseFramePolicy() { if (OwnsFramePolicy()) owner = nullptr; }

DevicePerformanceTier AutoFrameRate::ResolveTier() const {
    using enum DevicePerformanceTier;
    if (performanceTier != Auto) return performanceTier;
    const int memory = Device::facts.memory, processors = Device::facts.processors;
    // Memory or processors alone can make a device weak: by default, 8192 MB with 4 processors is
    // LowerQuartile. Values below 1 are left out of the judgement.
    bool isWeak = memory >= 1 && memory <= lowerQuartileMemoryThresholdMb;
    if (processors >= 1 && processors <= lowerQuartileProcessorThreshold) isWeak = true;
    return isWeak ? LowerQuartile : MidRange;
}

void AutoFrameRate::ApplyQualityLevel(DevicePerformanceTier resolvedTier) const {
    if (Device::facts.qualityLevels < 1) return;
    int level = resolvedTier == DevicePerformanceTier::LowerQuartile ? lowerQuartileQualityLevel : midRangeQualityLevel;
    // With a single quality level, a wanted level of 1 becomes 0.
    Device::qualityLevel = std::clamp(level, 0, Device::facts.qualityLevels - 1);
}

void AutoFrameRate::ApplyTargetFrameRate() {
    const DevicePerformanceTier tier = ResolveTier();
    ApplyQualityLevel(tier);
    configuredTarget = tier == DevicePerformanceTier::LowerQuartile ? lowerQuartileTarget : midRangeTarget;
    // By default 60 falls to 30; taking the smaller one keeps a fallback from raising a lower
    // target.
    if (thermalFallback || lowMemoryFallback) configuredTarget = std::min(configuredTarget, lowerQuartileTarget);
    Device::targetFrameRate = configuredTarget;
}
