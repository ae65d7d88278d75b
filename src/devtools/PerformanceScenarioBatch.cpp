#include "devtools/PerformanceScenarioBatch.h"

#include <fmt/format.h>

#include "devtools/PerformanceStatistics.h"
#include "engine/Error.h"

using Aggregator = PerformanceScenarioBatchAggregator;
using Report = PerformanceScenarioReport;
using Runs = std::vector<Report>;

namespace {

std::vector<double> ValuesOf(const Runs& runs, const char* member) {
    std::vector<double> values;
    for (auto& run : runs) values.push_back(run.at(member));
    return values;
}

// ---- How the figures of the runs become one ----

using Json = nlohmann::ordered_json;
using Combine = Json (*)(const Runs& runs, const char* member, const char* weight);

Json Sum(const Runs& runs, const char* member, const char*) {
    std::int64_t sum = 0;
    for (auto& run : runs) sum += std::max<std::int64_t>(0, run.at(member));
    return sum;
}
Json Duration(const Runs& runs, const char* member, const char*) {
    double sum = 0;
    for (double value : ValuesOf(runs, member)) sum += std::max(0.0, value);
    return sum;
}
Json Mean(const Runs& runs, const char* member, const char*) { return PerformanceStatistics::AveragePositive(ValuesOf(runs, member)); }
Json Worst(const Runs& runs, const char* member, const char*) { return PerformanceStatistics::MaximumPositive(ValuesOf(runs, member)); }
Json Peak(const Runs& runs, const char* member, const char*) { return PerformanceStatistics::MaximumNonNegative(ValuesOf(runs, member)); }
Json Weighted(const Runs& runs, const char* member, const char* weight) {
    double sum = 0, weights = 0;
    for (auto& run : runs)
        if (const double count = run.at(weight); count > 0) sum += run.at(member).get<double>() * count, weights += count;
    return weights > 0 ? sum / weights : 0.0;
}

constexpr struct { const char* name; Combine combine; const char* member; const char* weight = nullptr; } figures[] = {
    {"TotalSampleCount", Sum, "SampleCount"},
    {"TotalCpuFrameSampleCount", Sum, "CpuFrameSampleCount"},
    {"TotalGpuFrameSampleCount", Sum, "GpuFrameSampleCount"},
    {"TotalGcAllocatedSampleCount", Sum, "GcAllocatedSampleCount"},
    {"TotalDurationSeconds", Duration, "DurationSeconds"},
    {"TotalManagedCollectionCount", Sum, "ManagedCollectionCount"},
    {"MeanFrameP50Milliseconds", Mean, "FrameP50Milliseconds"},
    {"MeanFrameP95Milliseconds", Mean, "FrameP95Milliseconds"},
    {"WorstFrameP95Milliseconds", Worst, "FrameP95Milliseconds"},
    {"MeanFrameP99Milliseconds", Mean, "FrameP99Milliseconds"},
    {"WorstFrameP99Milliseconds", Worst, "FrameP99Milliseconds"},
    {"MeanMainThreadP95Milliseconds", Mean, "MainThreadP95Milliseconds"},
    {"WorstMainThreadP95Milliseconds", Worst, "MainThreadP95Milliseconds"},
    {"MeanCpuFrameP95Milliseconds", Mean, "CpuFrameP95Milliseconds"},
    {"WorstCpuFrameP95Milliseconds", Worst, "CpuFrameP95Milliseconds"},
    {"MeanGpuFrameP95Milliseconds", Mean, "GpuFrameP95Milliseconds"},
    {"WorstGpuFrameP95Milliseconds", Worst, "GpuFrameP95Milliseconds"},
    {"WeightedAverageGcBytesPerFrame", Weighted, "AverageGcBytesPerFrame", "GcAllocatedSampleCount"},
    {"WorstAverageGcBytesPerFrame", Worst, "AverageGcBytesPerFrame"},
    {"PeakGcAllocatedBytesPerFrame", Peak, "PeakGcAllocatedBytesPerFrame"},
    {"WeightedAverageGcUsedMemoryBytes", Weighted, "AverageGcUsedMemoryBytes", "GcUsedMemorySampleCount"},
    {"PeakGcUsedMemoryBytes", Peak, "PeakGcUsedMemoryBytes"},
    {"WeightedAverageGcReservedMemoryBytes", Weighted, "AverageGcReservedMemoryBytes", "GcReservedMemorySampleCount"},
    {"PeakGcReservedMemoryBytes", Peak, "PeakGcReservedMemoryBytes"},
    {"WeightedAverageTotalUsedMemoryBytes", Weighted, "AverageTotalUsedMemoryBytes", "TotalUsedMemorySampleCount"},
    {"PeakTotalUsedMemoryBytes", Peak, "PeakTotalUsedMemoryBytes"},
    {"WeightedAverageTotalReservedMemoryBytes", Weighted, "AverageTotalReservedMemoryBytes", "TotalReservedMemorySampleCount"},
    {"PeakTotalReservedMemoryBytes", Peak, "PeakTotalReservedMemoryBytes"},
    {"PeakEngineUsedMemoryBytes", Peak, "PeakEngineUsedMemoryBytes"},
    {"PeakEngineReservedMemoryBytes", Peak, "PeakEngineReservedMemoryBytes"},
    {"MaximumRetainedEngineUsedMemoryBytes", Peak, "RetainedEngineUsedMemoryBytes"},
};

// ---- Which runs belong together ----

std::string TextOf(const Report& run, const char* member) { return run.value(member, std::string()); }

void RequireRun(const Report& run, int number) {
    if (run.is_null()) throw ArgumentError("run", fmt::format("{}번째 성능 결과가 비어 있습니다.", number));
}

void ValidateCompatibleRun(const Report& run, const Report& first, int number) {
    for (const char* member : {"Scenario", "Tier", "ScenarioKind", "Platform", "DeviceModel", "OperatingSystem", "ApplicationVersion"})
        if (TextOf(run, member) != TextOf(first, member)) throw ArgumentError("run", fmt::format("{}번째 결과의 시나리오, 등급, 종류 또는 실행 환경이 다릅니다.", number));
    if (TextOf(run, "ReportKind") != "run" || run.at("RepeatRunIndex") != number || run.at("RepeatRunCount") != Aggregator::RequiredRunCount)
        throw ArgumentError("run", fmt::format("{}번째 결과의 반복 실행 메타데이터가 올바르지 않습니다.", number));
}

}  // namespace

PerformanceScenarioBatchReport Aggregator::Aggregate(std::string scenario, const Runs& runs) {
    if (runs.size() != RequiredRunCount) throw ArgumentError("runs", fmt::format("성능 시나리오는 정확히 {}회 결과가 필요합니다.", RequiredRunCount));
    const Report& first = runs[0];
    RequireRun(first, 1);
    if (scenario.find_first_not_of(" \t\r\n") == std::string::npos) scenario = TextOf(first, "Scenario");
    if (scenario != TextOf(first, "Scenario")) throw ArgumentError("scenario", "배치 시나리오 이름이 개별 실행 결과와 다릅니다.");

    bool hasBudget = true, hasPassed = true;
    std::vector<std::string> violations;
    for (int number = 1; auto& run : runs) {
        RequireRun(run, number);
        ValidateCompatibleRun(run, first, number);
        std::vector<std::string> own;
        if (!run.at("HasBudget")) hasBudget = false, own = {"budget_not_configured"};
        else if (!run.at("BudgetPassed")) own = run.at("BudgetViolations").empty() ? std::vector<std::string>{"budget_failed"} : run.at("BudgetViolations").get<std::vector<std::string>>();
        hasPassed &= own.empty();
        for (auto& violation : own) violations.push_back(fmt::format("run_{}: {}", number, violation));
        ++number;
    }

    PerformanceScenarioBatchReport batch{{"ReportSchemaVersion", 2}, {"ReportKind", "batch"}, {"Scenario", scenario}, {"CapturedAtUtc", TextOf(runs.back(), "CapturedAtUtc")}};
    for (const char* member : {"Platform", "DeviceModel", "OperatingSystem", "ApplicationVersion", "Tier", "ScenarioKind"}) batch[member] = TextOf(first, member);
    for (const char* member : {"RequiredRunCount", "CompletedRunCount"}) batch[member] = int{RequiredRunCount};
    for (auto& figure : figures) batch[figure.name] = figure.combine(runs, figure.member, figure.weight);
    batch["HasBudget"] = hasBudget;
    batch["BudgetPassed"] = hasPassed;
    batch["BudgetViolations"] = violations;
    batch["Runs"] = runs;
    return batch;
}

// ---- CSV ----

static std::string Escaped(const std::string& text) {
    if (text.find_first_of(",\"\r\n") == std::string::npos) return text;
    std::string quoted = "\"";
    for (char letter : text) quoted += letter == '"' ? "\"\"" : std::string(1, letter);
    return quoted + '"';
}

static std::string Cell(const Json& value) {
    if (value.is_string()) return Escaped(value);
    return value.is_number_float() ? fmt::format("{:.4f}", value.get<double>()) : value.dump();
}

std::string Aggregator::CreateBatchCsv(const PerformanceScenarioBatchReport& batch) {
    constexpr struct { const char* column; const char* ofRun; const char* ofBatch; } columns[] = {
        {"scenario", "Scenario", "Scenario"},
        {"sample_count", "SampleCount", "TotalSampleCount"},
        {"duration_s", "DurationSeconds", "TotalDurationSeconds"},
        {"frame_p50_ms", "FrameP50Milliseconds", "MeanFrameP50Milliseconds"},
        {"frame_p95_ms", "FrameP95Milliseconds", "MeanFrameP95Milliseconds"},
        {"worst_frame_p95_ms", "FrameP95Milliseconds", "WorstFrameP95Milliseconds"},
        {"frame_p99_ms", "FrameP99Milliseconds", "MeanFrameP99Milliseconds"},
        {"worst_frame_p99_ms", "FrameP99Milliseconds", "WorstFrameP99Milliseconds"},
        {"main_thread_p95_ms", "MainThreadP95Milliseconds", "MeanMainThreadP95Milliseconds"},
        {"worst_main_thread_p95_ms", "MainThreadP95Milliseconds", "WorstMainThreadP95Milliseconds"},
        {"cpu_frame_p95_ms", "CpuFrameP95Milliseconds", "MeanCpuFrameP95Milliseconds"},
        {"worst_cpu_frame_p95_ms", "CpuFrameP95Milliseconds", "WorstCpuFrameP95Milliseconds"},
        {"gpu_frame_p95_ms", "GpuFrameP95Milliseconds", "MeanGpuFrameP95Milliseconds"},
        {"worst_gpu_frame_p95_ms", "GpuFrameP95Milliseconds", "WorstGpuFrameP95Milliseconds"},
        {"average_gc_bytes_per_frame", "AverageGcBytesPerFrame", "WeightedAverageGcBytesPerFrame"},
        {"peak_gc_allocated_bytes_per_frame", "PeakGcAllocatedBytesPerFrame", "PeakGcAllocatedBytesPerFrame"},
        {"average_gc_used_bytes", "AverageGcUsedMemoryBytes", "WeightedAverageGcUsedMemoryBytes"},
        {"peak_gc_used_bytes", "PeakGcUsedMemoryBytes", "PeakGcUsedMemoryBytes"},
        {"average_gc_reserved_bytes", "AverageGcReservedMemoryBytes", "WeightedAverageGcReservedMemoryBytes"},
        {"peak_gc_reserved_bytes", "PeakGcReservedMemoryBytes", "PeakGcReservedMemoryBytes"},
        {"average_total_used_bytes", "AverageTotalUsedMemoryBytes", "WeightedAverageTotalUsedMemoryBytes"},
        {"peak_total_used_bytes", "PeakTotalUsedMemoryBytes", "PeakTotalUsedMemoryBytes"},
        {"average_total_reserved_bytes", "AverageTotalReservedMemoryBytes", "WeightedAverageTotalReservedMemoryBytes"},
        {"peak_total_reserved_bytes", "PeakTotalReservedMemoryBytes", "PeakTotalReservedMemoryBytes"},
        {"managed_collections", "ManagedCollectionCount", "TotalManagedCollectionCount"},
        {"has_budget", "HasBudget", "HasBudget"},
        {"budget_passed", "BudgetPassed", "BudgetPassed"},
    };
    std::string csv = "record_type,run";
    for (auto& [column, ofRun, ofBatch] : columns) csv += std::string(",") + column;
    for (int number = 1; auto& run : batch.at("Runs")) {
        csv += fmt::format("\nrun,{}", number++);
        for (auto& [column, ofRun, ofBatch] : columns) csv += "," + Cell(run.at(ofRun));
    }
    csv += "\naggregate,";
    for (auto& [column, ofRun, ofBatch] : columns) csv += "," + Cell(batch.at(ofBatch));
    return csv + "\n";
}
