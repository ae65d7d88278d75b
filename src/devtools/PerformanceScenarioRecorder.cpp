#include "devtools/PerformanceScenarioRecorder.h"

#include <SDL_platform.h>
#include <SDL_video.h>
#include <epoxy/gl.h>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <malloc.h>
#include <unistd.h>

#include <ctime>
#include <filesystem>
#include <fstream>

#include "devtools/PerformanceStatistics.h"
#include "engine/Allocations.h"
#include "engine/Clock.h"
#include "engine/DateTime.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/Script.h"
#include "framework/PelkorBootstrap.h"

COMPONENT(PerformanceScenarioRecorder);

using Recorder = PerformanceScenarioRecorder;
using Statistics = PerformanceStatistics;

// ---- What is measured ----

static double ThreadWork() {  // s
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// Between a script's commands it stands still, as its game does.
static double Stopwatch() { return Clock::IsDrivenByHand() ? ThreadWork() : Clock::RealTime(); }

Recorder::Bytes Recorder::MeasureMemory() {
    const auto heap = mallinfo2();
    double all = -1, used = -1;  // pages
    std::ifstream("/proc/self/statm") >> all >> used;
    const auto page = static_cast<double>(sysconf(_SC_PAGESIZE));
    return {-1, static_cast<double>(heap.uordblks + heap.hblkhd), static_cast<double>(heap.arena + heap.hblkhd), std::max(-1.0, used * page), std::max(-1.0, all * page)};
}

void Recorder::OnFirstFrame() {
    if (_recordOnStart) Begin(_scenarioName);
}

void Recorder::OnTick() {
    if (!isRecording || !Engine::HasPicture()) return;
    const double watch = Stopwatch(), work = ThreadWork(), allocated = static_cast<double>(allocations.bytes - frameAllocated);
    frameMilliseconds.push_back((watch - frameWatch) * 1000);
    mainThreadMilliseconds.push_back((work - frameWork) * 1000);
    Bytes bytes = MeasureMemory();
    bytes[GcAllocated] = allocated;
    for (std::size_t i = 0; i < MemoryCount; ++i) memory[i].push_back(bytes[i]);
    if (autoStop > 0 && Clock::RealTime() - startTime >= autoStop - Clock::instant) End(Export::Yes);
    frameWatch = Stopwatch(), frameWork = ThreadWork(), frameAllocated = allocations.bytes;  // its own work doesn't count
}

void Recorder::OnDisabled() {
    if (IsRepeatSequenceRunning()) CancelThreeRunSequence();
    else End(Export::Yes);
}

// ---- A recording ----

void Recorder::Begin(const std::string& scenarioName, double autoStopAfterSeconds) {
    if (Device::facts.isDevelopment && !isRecording && IsRepeatSequenceRunning()) throw InvalidOperationError("A repeated performance scenario is already running.");
    BeginRecording(scenarioName, autoStopAfterSeconds);
}

static std::string NameOr(const std::string& name) { return name.find_first_not_of(" \t\r\n") == std::string::npos ? "unnamed" : name; }

void Recorder::BeginRecording(const std::string& scenarioName, double autoStopAfterSeconds) {
    if (!Device::facts.isDevelopment) return Log::Warning("Performance recording is disabled in non-development builds.");
    if (isRecording) throw InvalidOperationError("A performance scenario is already recording.");
    _scenarioName = NameOr(scenarioName);
    auto empty = [](std::vector<double>& samples) { samples.clear(), samples.reserve(ExpectedMaximumSamples); };
    empty(frameMilliseconds), empty(mainThreadMilliseconds);
    for (auto& samples : memory) empty(samples);
    atStart = MeasureMemory();
    autoStop = std::max(0.0, autoStopAfterSeconds);
    startTime = Clock::RealTime();
    isRecording = true;
    startWatch = frameWatch = Stopwatch(), frameWork = ThreadWork(), frameAllocated = allocations.bytes;
}

const PerformanceScenarioReport& Recorder::End(Export isExported) {
    if (!isRecording) return lastReport;
    isRecording = false;
    lastReport = Report();
    if (_budgetProfile) {
        const auto result = PerformanceBudgetEvaluator::Evaluate(lastReport, *_budgetProfile, _tier, _scenarioKind);
        lastReport["BudgetPassed"] = result.Passed;
        lastReport["BudgetViolations"] = result.Violations;
    }
    if (isExported == Export::Yes) ExportRun();
    return lastReport;
}

static std::string GraphicsDevice() {
    const auto name = SDL_GL_GetCurrentContext() ? glGetString(GL_RENDERER) : nullptr;
    return name ? reinterpret_cast<const char*>(name) : "";
}

PerformanceScenarioReport Recorder::Report() const {
    const double duration = Stopwatch() - startWatch;
    const Bytes atEnd = MeasureMemory();
    auto whole = [](double bytes) { return static_cast<std::int64_t>(std::max(0.0, bytes)); };
    PerformanceScenarioReport report{
        {"ReportSchemaVersion", 2}, {"ReportKind", "run"}, {"Scenario", _scenarioName},
        {"RepeatRunIndex", currentRepeatRun}, {"RepeatRunCount", currentRepeatRun > 0 ? int{PerformanceScenarioBatchAggregator::RequiredRunCount} : 0},
        {"CapturedAtUtc", DateTime::UtcNow().Text()}, {"Platform", SDL_GetPlatform()}, {"DeviceModel", Device::facts.model},
        {"OperatingSystem", Device::facts.system}, {"ApplicationVersion", Device::facts.version}, {"EngineVersion", Device::facts.version},
        {"GraphicsDeviceName", GraphicsDevice()}, {"GraphicsDeviceType", "OpenGL"}, {"DevelopmentBuild", Device::facts.isDevelopment},
        {"Tier", Name(_tier)}, {"ScenarioKind", Name(_scenarioKind)}, {"SampleCount", frameMilliseconds.size()}, {"DurationSeconds", duration}};
    for (int percent : {50, 95, 99}) report[fmt::format("FrameP{}Milliseconds", percent)] = Statistics::Percentile(frameMilliseconds, percent / 100.0);
    report["MainThreadP95Milliseconds"] = Statistics::PercentilePositive(mainThreadMilliseconds, 0.95);

    // Nothing here tells when the graphics card begins and ends a frame.
    report["FrameTimingFeatureEnabled"] = false;
    for (const char* member : {"FrameTimingRequestCount", "FrameTimingSampleCount"}) report[member] = 0;
    report["FrameTimingLatencyFrames"] = int{FrameTimingResultLatencyFrames};
    report["MainThreadSampleCount"] = Statistics::CountPositive(mainThreadMilliseconds);
    for (const char* member : {"CpuFrameSampleCount", "GpuFrameSampleCount"}) report[member] = 0;
    for (const char* member : {"FrameTimingCoveragePercent", "GpuTimingCoveragePercent", "CpuFrameP50Milliseconds", "CpuFrameP95Milliseconds", "CpuFrameP99Milliseconds",
                               "CpuMainThreadP95Milliseconds", "CpuMainThreadPresentWaitP95Milliseconds", "CpuRenderThreadP95Milliseconds",
                               "GpuFrameP50Milliseconds", "GpuFrameP95Milliseconds", "GpuFrameP99Milliseconds"}) report[member] = 0.0;

    constexpr const char* members[MemoryCount][3] = {
        {"GcAllocatedSampleCount", "AverageGcBytesPerFrame", "PeakGcAllocatedBytesPerFrame"},
        {"GcUsedMemorySampleCount", "AverageGcUsedMemoryBytes", "PeakGcUsedMemoryBytes"},
        {"GcReservedMemorySampleCount", "AverageGcReservedMemoryBytes", "PeakGcReservedMemoryBytes"},
        {"TotalUsedMemorySampleCount", "AverageTotalUsedMemoryBytes", "PeakTotalUsedMemoryBytes"},
        {"TotalReservedMemorySampleCount", "AverageTotalReservedMemoryBytes", "PeakTotalReservedMemoryBytes"}};
    for (std::size_t i = 0; i < MemoryCount; ++i) {
        report[members[i][0]] = Statistics::CountNonNegative(memory[i]);
        report[members[i][1]] = Statistics::AverageNonNegative(memory[i]);
        report[members[i][2]] = Statistics::MaximumNonNegative(memory[i]);
    }
    report["PeakEngineUsedMemoryBytes"] = std::max(whole(atStart[TotalUsed]), Statistics::MaximumNonNegative(memory[TotalUsed]));
    report["PeakEngineReservedMemoryBytes"] = std::max(whole(atStart[TotalReserved]), Statistics::MaximumNonNegative(memory[TotalReserved]));
    report["InitialEngineUsedMemoryBytes"] = whole(atStart[TotalUsed]);
    report["FinalEngineUsedMemoryBytes"] = whole(atEnd[TotalUsed]);
    report["RetainedEngineUsedMemoryBytes"] = whole(atEnd[TotalUsed] - atStart[TotalUsed]);
    for (const char* collector : {"Managed", "ManagedGeneration0", "ManagedGeneration1", "ManagedGeneration2"}) report[std::string(collector) + "CollectionCount"] = 0;  // there is none
    report["HasBudget"] = _budgetProfile != nullptr;
    report["BudgetPassed"] = false;
    report["BudgetViolations"] = PerformanceScenarioReport::array();

    auto& pools = report["Pools"] = PerformanceScenarioReport::array();
    const auto bootstrap = PelkorBootstrap::CompatibilityCurrent();
    if (const auto session = bootstrap ? bootstrap->SessionContext() : nullptr; session && session->Pools)
        for (auto& pool : session->Pools->GetStatistics())
            pools.push_back({{"TemplateName", pool.TemplateName}, {"Active", pool.Active}, {"Inactive", pool.Inactive}, {"PeakActive", pool.PeakActive},
                             {"Created", pool.Created}, {"Destroyed", pool.Destroyed}, {"ExpansionCount", pool.ExpansionCount}});
    return report;
}

// ---- Files ----

static std::string BasePath(std::string scenario, const std::string& ending) {
    for (char& letter : scenario)
        if (static_cast<unsigned char>(letter) <= ' ' || std::strchr("/\\:*?\"<>|", letter)) letter = '_';
    const DateTime now = DateTime::UtcNow();
    const auto folder = std::filesystem::path(Device::facts.dataFolder) / "PelkorPerformance";
    std::filesystem::create_directories(folder);
    return (folder / fmt::format("{}_{:03}_{}{}", now.Text("%Y%m%d_%H%M%S"), now.Millisecond(), scenario, ending)).string();
}

static void Write(const std::string& path, const std::string& text) {
    std::ofstream file(path, std::ios::binary);
    if (!(file << text << std::flush)) throw Error("can't write " + path);
}

static void TellOfBudget(const PerformanceScenarioReport& report, const char* what) {
    if (report.at("HasBudget") && !report.at("BudgetPassed")) Log::Error(fmt::format("{}{}", what, fmt::join(report.at("BudgetViolations").get<std::vector<std::string>>(), "; ")));
}

void Recorder::ExportRun() const {
    const std::string base = BasePath(_scenarioName, currentRepeatRun > 0 ? fmt::format("_run_{}", currentRepeatRun) : "");
    Write(base + ".json", lastReport.dump(4));
    if (_exportCsv) {
        std::string csv = "frame,frame_ms,main_thread_ms,gc_bytes,gc_used_bytes,gc_reserved_bytes,total_used_bytes,total_reserved_bytes\n";
        for (std::size_t i = 0; i < frameMilliseconds.size(); ++i) {
            const double work = mainThreadMilliseconds[i];
            csv += fmt::format("{},{:.4f},{}", i, frameMilliseconds[i], Statistics::IsPositiveFinite(work) ? fmt::format("{:.4f}", work) : "");
            for (auto& samples : memory) csv += samples[i] >= 0 ? fmt::format(",{:.0f}", samples[i]) : ",";
            csv += '\n';
        }
        Write(base + ".csv", csv);
        Write(base + "_frame_timing.csv", "frame_start_timestamp,first_submit_timestamp,cpu_frame_ms,cpu_main_thread_ms,cpu_main_thread_present_wait_ms,"
                                          "cpu_render_thread_ms,gpu_frame_ms,sync_interval,width_scale,height_scale\n");
    }
    TellOfBudget(lastReport, "Performance budget failed: ");
    Log::Info("Performance report exported: " + base);
}

std::string Recorder::ExportBatch() const {
    const std::string base = BasePath(lastBatchReport.at("Scenario"), "_3runs");
    Write(base + ".json", lastBatchReport.dump(4));
    if (_exportCsv) Write(base + ".csv", PerformanceScenarioBatchAggregator::CreateBatchCsv(lastBatchReport));
    TellOfBudget(lastBatchReport, "Repeated performance budget failed: ");
    Log::Info("Repeated performance report exported: " + base);
    return base;
}

// ---- Three runs ----

bool Recorder::BeginThreeRunSequence() {
    auto as = [](bool isExported) { return isExported ? Export::Yes : Export::No; };
    return TryBeginThreeRunSequence(_scenarioName, _repeatRunDurationSeconds, _repeatDelaySeconds, as(_exportIndividualRepeatRuns), as(_exportRepeatBatch));
}

bool Recorder::TryBeginThreeRunSequence(const std::string& scenarioName, double runDurationSeconds, double delayBetweenRunsSeconds, Export individualRuns, Export batch) {
    const char* refusal = !Device::facts.isDevelopment                  ? "성능 측정은 Development Build 또는 Editor에서만 시작할 수 있습니다."
                          : !IsActiveAndEnabled()                       ? "활성화된 PerformanceScenarioRecorder에서 측정을 시작해야 합니다."
                          : isRecording || IsRepeatSequenceRunning()    ? "이미 실행 중인 성능 측정이 있습니다."
                                                                        : nullptr;
    if (refusal) return Log::Warning(refusal), false;
    if (!(runDurationSeconds > 0)) throw OutOfRangeError("runDurationSeconds");
    lastBatchReport = nullptr;
    lastBatchExportBasePath.clear();
    sequence = Start(MeasureThreeRuns(NameOr(scenarioName), runDurationSeconds, std::max(0.0, delayBetweenRunsSeconds), individualRuns, batch));
    return true;
}

Routine Recorder::MeasureThreeRuns(std::string scenarioName, double duration, double delay, Export individualRuns, Export batch) {
    struct Finally {  // however it ends
        Recorder& recorder;
        ~Finally() { recorder.End(Export::No), recorder.currentRepeatRun = 0; }
    } finally{*this};
    std::vector<PerformanceScenarioReport> runs;
    for (int run = 1; run <= PerformanceScenarioBatchAggregator::RequiredRunCount; ++run) {
        if (run > 1 && delay > 0) co_await RealSeconds(delay);
        currentRepeatRun = run;
        BeginRecording(scenarioName, 0);
        co_await Until([this, end = Clock::RealTime() + duration - Clock::instant] { return !isRecording || Clock::RealTime() >= end; });
        if (!isRecording) co_return;  // somebody has ended it
        runs.push_back(End(individualRuns));
    }
    lastBatchReport = PerformanceScenarioBatchAggregator::Aggregate(scenarioName, runs);
    if (batch == Export::Yes) lastBatchExportBasePath = ExportBatch();
}

void Recorder::CancelThreeRunSequence() {
    sequence.Stop();
    End(Export::No);
}

// ---- Commands ----

static Recorder& Chosen(const std::string& scenario) {
    const auto recorder = Objects::First<Recorder>();
    if (!recorder) throw InvalidOperationError("there is no recorder");
    if (!recorder->IsRecording() && !recorder->IsRepeatSequenceRunning()) recorder->_scenarioKind = Parse<PerformanceScenarioKind>(scenario).value_or(PerformanceScenarioKind::Diagnostic);
    return *recorder;
}

static const ScriptCommand commands[] = {
    {"record NAME SECONDS", [](auto& name, auto n) { return Chosen(name).Begin(name, n[0]), std::string("ok"); }},
    {"repeat NAME SECONDS", [](auto& name, auto n) {
         Recorder& recorder = Chosen(name);
         if (!recorder.TryBeginThreeRunSequence(name, n[0], recorder._repeatDelaySeconds, Recorder::Export::Yes, Recorder::Export::Yes)) throw InvalidOperationError("it can't begin now");
         return std::string("ok");
     }},
    {"report", [](auto&, auto) {
         const auto recorder = Objects::First<Recorder>();
         if (!recorder || (!recorder->IsRecording() && recorder->LastReport().is_null())) throw InvalidOperationError("nothing was recorded");
         const auto& last = recorder->End(Recorder::Export::Yes);
         const auto& batch = recorder->LastBatchReport();
         return (!batch.is_null() && batch.at("Runs").back() == last ? batch : last).dump();
     }},
};
