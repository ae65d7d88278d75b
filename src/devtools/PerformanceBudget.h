#pragma once

#include <nlohmann/json.hpp>

#include "engine/Fields.h"

ENUM(PerformanceTier, LowerQuartile, MidRange);
ENUM(PerformanceScenarioKind, Combat, ColdStart, MapTransition, Endurance, Diagnostic);

// What a recording has found, by the names of its members and in their order: report["FrameP95Milliseconds"].
using PerformanceScenarioReport = nlohmann::ordered_json;

// What a device of a tier may take at most.
struct PerformanceBudgetProfile {
    FIELD(float, MidRangeFrameP95Milliseconds, 16.7f);
    FIELD(float, MidRangeFrameP99Milliseconds, 25);
    FIELD(float, LowerQuartileFrameP95Milliseconds, 33.3f);
    FIELD(float, LowerQuartileFrameP99Milliseconds, 50);
    FIELD(int, AverageGcBytesPerFrame, 1024);
    FIELD(int, EngineUsedMemoryMegabytes, 512);
    FIELD(float, MidRangeColdStartSeconds, 5);
    FIELD(float, LowerQuartileColdStartSeconds, 8);
    FIELD(float, MidRangeMapLoadSeconds, 2.5f);
    FIELD(float, LowerQuartileMapLoadSeconds, 4);
    FIELD(float, RetainedMemoryMegabytes, 10);
    FIELD(float, RetainedMemoryPercent, 3);  // of the memory at the start

    float GetFrameP95Budget(PerformanceTier tier) const { return tier == PerformanceTier::MidRange ? MidRangeFrameP95Milliseconds : LowerQuartileFrameP95Milliseconds; }
    float GetFrameP99Budget(PerformanceTier tier) const { return tier == PerformanceTier::MidRange ? MidRangeFrameP99Milliseconds : LowerQuartileFrameP99Milliseconds; }
    float GetColdStartBudget(PerformanceTier tier) const { return tier == PerformanceTier::MidRange ? MidRangeColdStartSeconds : LowerQuartileColdStartSeconds; }
    float GetMapLoadBudget(PerformanceTier tier) const { return tier == PerformanceTier::MidRange ? MidRangeMapLoadSeconds : LowerQuartileMapLoadSeconds; }
};

struct PerformanceBudgetResult {
    bool Passed = false;
    std::vector<std::string> Violations;  // "frame_p95_ms=21.300 (budget=16.700)"
};

class PerformanceBudgetEvaluator {
public:
    static constexpr double BytesPerMegabyte = 1'048'576;
    static PerformanceBudgetResult Evaluate(const PerformanceScenarioReport& report, const PerformanceBudgetProfile& profile, PerformanceTier tier, PerformanceScenarioKind kind);
};
