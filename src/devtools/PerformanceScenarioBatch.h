#pragma once

#include "devtools/PerformanceBudget.h"

using PerformanceScenarioBatchReport = nlohmann::ordered_json;

// Makes one report of three that measured the same scenario, one after the other.
class PerformanceScenarioBatchAggregator {
public:
    static constexpr int RequiredRunCount = 3;
    static PerformanceScenarioBatchReport Aggregate(std::string scenario, const std::vector<PerformanceScenarioReport>& runs);
    static std::string CreateBatchCsv(const PerformanceScenarioBatchReport& batch);
};
