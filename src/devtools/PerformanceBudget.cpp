#include "devtools/PerformanceBudget.h"

#include <fmt/format.h>

PerformanceBudgetResult PerformanceBudgetEvaluator::Evaluate(const PerformanceScenarioReport& report, const PerformanceBudgetProfile& profile, PerformanceTier tier, PerformanceScenarioKind kind) {
    PerformanceBudgetResult result;
    auto value = [&](const char* member) { return report.at(member).get<double>(); };
    auto check = [&](const char* metric, double actual, double budget) {
        if (!(actual <= budget)) result.Violations.push_back(fmt::format("{}={:.3f} (budget={:.3f})", metric, actual, budget));  // nor what is not a number
    };
    auto checkRetained = [&] {
        const double retained = value("RetainedEngineUsedMemoryBytes"), initial = value("InitialEngineUsedMemoryBytes");
        check("retained_engine_used_memory_mb", retained / BytesPerMegabyte, profile.RetainedMemoryMegabytes);
        if (initial > 0) check("retained_engine_used_memory_percent", retained * 100 / initial, profile.RetainedMemoryPercent);
    };
    using enum PerformanceScenarioKind;
    switch (kind) {
    case Combat:
        check("frame_p95_ms", value("FrameP95Milliseconds"), profile.GetFrameP95Budget(tier));
        check("frame_p99_ms", value("FrameP99Milliseconds"), profile.GetFrameP99Budget(tier));
        check("average_gc_bytes_per_frame", value("AverageGcBytesPerFrame"), profile.AverageGcBytesPerFrame);
        if (const int collections = report.at("ManagedCollectionCount"); collections >= 1) result.Violations.push_back(fmt::format("managed_collections={} (budget=0)", collections));
        break;
    case ColdStart: check("cold_start_seconds", value("DurationSeconds"), profile.GetColdStartBudget(tier)); break;
    case MapTransition:
        check("map_transition_seconds", value("DurationSeconds"), profile.GetMapLoadBudget(tier));
        checkRetained();
        break;
    case Endurance: checkRetained(); break;
    case Diagnostic: break;
    }
    if (kind != Diagnostic) check("engine_used_memory_mb", value("PeakEngineUsedMemoryBytes") / BytesPerMegabyte, profile.EngineUsedMemoryMegabytes);
    result.Passed = result.Violations.empty();
    return result;
}
