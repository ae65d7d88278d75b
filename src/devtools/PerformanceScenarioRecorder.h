#pragma once

#include "devtools/PerformanceScenarioBatch.h"
#include "engine/Component.h"
#include "engine/Records.h"

// Measures a stretch of play frame by frame, holds it against a budget and writes what it found into the data folder. A
// script's frames are measured by what this thread works in them: its clock stands still within a frame.
class PerformanceScenarioRecorder : public Component {
public:
    static constexpr std::size_t ExpectedMaximumSamples = 120'000;
    static constexpr int FrameTimingResultLatencyFrames = 4;

    FIELD(std::string, _scenarioName, "unnamed");
    FIELD(bool, _recordOnStart, false);
    FIELD(float, _autoStopAfterSeconds, 0);  // 0: when asked to
    FIELD(bool, _exportCsv, true);
    FIELD(PerformanceTier, _tier, PerformanceTier::MidRange);
    FIELD(PerformanceScenarioKind, _scenarioKind, PerformanceScenarioKind::Combat);
    FIELD(const PerformanceBudgetProfile*, _budgetProfile, nullptr);
    FIELD(float, _repeatRunDurationSeconds, 60);
    FIELD(float, _repeatDelaySeconds, 1);
    FIELD(bool, _exportIndividualRepeatRuns, true);
    FIELD(bool, _exportRepeatBatch, true);

    void Begin(const std::string& scenarioName) { Begin(scenarioName, _autoStopAfterSeconds); }
    void Begin(const std::string& scenarioName, double autoStopAfterSeconds);
    enum class Export { No, Yes };
    const PerformanceScenarioReport& End(Export isExported);  // the last one, if nothing is being recorded

    // Three runs and a report of all.
    bool BeginThreeRunSequence();
    bool TryBeginThreeRunSequence(const std::string& scenarioName, double runDurationSeconds, double delayBetweenRunsSeconds, Export individualRuns, Export batch);
    void CancelThreeRunSequence();  // or one that runs alone

    bool IsRecording() const { return isRecording; }
    bool IsRepeatSequenceRunning() const { return currentRepeatRun > 0; }
    int CurrentRepeatRun() const { return currentRepeatRun; }
    const PerformanceScenarioReport& LastReport() const { return lastReport; }
    const PerformanceScenarioBatchReport& LastBatchReport() const { return lastBatchReport; }
    const std::string& LastBatchExportBasePath() const { return lastBatchExportBasePath; }

    void OnFirstFrame() override;
    void OnTick() override;
    void OnDisabled() override;

private:
    enum Memory { GcAllocated, GcUsed, GcReserved, TotalUsed, TotalReserved, MemoryCount };
    using Bytes = std::array<double, MemoryCount>;
    static Bytes MeasureMemory();

    void BeginRecording(const std::string& scenarioName, double autoStopAfterSeconds);
    Routine MeasureThreeRuns(std::string scenarioName, double duration, double delay, Export individualRuns, Export batch);
    PerformanceScenarioReport Report() const;
    void ExportRun() const;
    std::string ExportBatch() const;

    std::vector<double> frameMilliseconds, mainThreadMilliseconds;
    std::array<std::vector<double>, MemoryCount> memory;
    bool isRecording = false;
    double autoStop = 0;                                  // s
    double startTime = 0;                                 // s, of the game's clock: tells when to stop
    double startWatch = 0, frameWatch = 0, frameWork = 0; // s, of the stopwatch and of this thread's work
    std::int64_t frameAllocated = 0;
    Bytes atStart{};
    int currentRepeatRun = 0;
    RoutineHandle sequence;
    PerformanceScenarioReport lastReport;
    PerformanceScenarioBatchReport lastBatchReport;
    std::string lastBatchExportBasePath;
};
