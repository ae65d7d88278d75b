#include "../Logged.h"
#include "../Play.h"
#include "../TemporaryFolder.h"
#include "devtools/PerformanceScenarioRecorder.h"
#include "devtools/PerformanceStatistics.h"
#include "engine/Asset.h"
#include "engine/Component.h"
#include "engine/Content.h"
#include "engine/Device.h"
#include "engine/Error.h"

using Recorder = PerformanceScenarioRecorder;
using Texts = std::vector<std::string>;

TEST(Performance, OnlyWhatWasMeasuredCounts) {
    using Statistics = PerformanceStatistics;
    const std::vector<double> ten{10, 2, 3, 4, 5, 6, 7, 8, 9, 1}, times{0, std::nan(""), 5, INFINITY}, bytes{-1, 2, 4};
    EXPECT_DOUBLE_EQ(Statistics::Percentile(ten, 0.95), 9.55);
    EXPECT_EQ(Statistics::Percentile({}, 2), 0);
    EXPECT_THROW(Statistics::Percentile(ten, 2), OutOfRangeError);
    EXPECT_EQ(Statistics::PercentilePositive(times, 0.5), 5);
    EXPECT_EQ(Statistics::CountPositive(times), 1);
    EXPECT_EQ(Statistics::AverageNonNegative(bytes), 3);
    EXPECT_EQ(Statistics::MaximumNonNegative(std::vector<double>{-1, -5}), 0);
}

TEST(Performance, EachKindOfScenarioHasItsBudgets) {
    using enum PerformanceScenarioKind;
    const PerformanceScenarioReport report{{"FrameP95Milliseconds", 16.71}, {"FrameP99Milliseconds", std::nan("")}, {"AverageGcBytesPerFrame", 1024.0}, {"ManagedCollectionCount", 1},
                                           {"DurationSeconds", 3.0}, {"RetainedEngineUsedMemoryBytes", 4 << 20}, {"InitialEngineUsedMemoryBytes", 100 << 20}, {"PeakEngineUsedMemoryBytes", 512 << 20}};
    const struct { PerformanceScenarioKind kind; PerformanceTier tier; Texts broken; } cases[] = {
        {Combat, PerformanceTier::MidRange, {"frame_p95_ms=16.710 (budget=16.700)", "frame_p99_ms=nan (budget=25.000)", "managed_collections=1 (budget=0)"}},
        {Combat, PerformanceTier::LowerQuartile, {"frame_p99_ms=nan (budget=50.000)", "managed_collections=1 (budget=0)"}},
        {ColdStart, PerformanceTier::MidRange, {}},
        {MapTransition, PerformanceTier::MidRange, {"map_transition_seconds=3.000 (budget=2.500)", "retained_engine_used_memory_percent=4.000 (budget=3.000)"}},
        {Endurance, PerformanceTier::MidRange, {"retained_engine_used_memory_percent=4.000 (budget=3.000)"}},
        {Diagnostic, PerformanceTier::MidRange, {}},
    };
    for (auto& [kind, tier, broken] : cases) {
        const auto result = PerformanceBudgetEvaluator::Evaluate(report, {}, tier, kind);
        EXPECT_EQ(result.Violations, broken) << Name(kind);
        EXPECT_EQ(result.Passed, broken.empty());
    }
}

class RecorderTest : public testing::Test {
protected:
    RecorderTest() {
        PutContent("scenes/Measured.xml", R"(<scene> <object name="Measured"> <PerformanceScenarioRecorder/> </object> </scene>)");
        Device::facts.isDevelopment = true;
        Device::facts.dataFolder = folder.path;
        play.emplace("Measured");
        recorder = Objects::First<Recorder>();
    }
    int Files(const std::string& ending) const {
        int count = 0;
        if (const auto path = folder.path + "/PelkorPerformance"; std::filesystem::exists(path))
            for (auto& file : std::filesystem::directory_iterator(path)) count += file.path().string().ends_with(ending);
        return count;
    }
    TemporaryFolder folder;
    std::optional<Play> play;
    Ref<Recorder> recorder;
};

TEST_F(RecorderTest, StopsByItselfAndWritesItsFiles) {
    recorder->Begin("a/b c", 2);
    EXPECT_THROW(recorder->Begin("other"), InvalidOperationError);
    play->Wait(1.9);
    EXPECT_TRUE(recorder->IsRecording());
    play->Wait(0.2);
    EXPECT_FALSE(recorder->IsRecording());
    EXPECT_EQ(recorder->LastReport()["SampleCount"], 120);
    EXPECT_LT(recorder->LastReport()["AverageGcBytesPerFrame"], 1000) << "its own work doesn't count";
    EXPECT_EQ(Files("_a_b_c.json") + Files("_a_b_c.csv") + Files("_a_b_c_frame_timing.csv"), 3);
    recorder->End(Recorder::Export::Yes);
    EXPECT_EQ(Files(".json"), 1) << "nothing new";

    Device::facts.isDevelopment = false;
    Logged();
    recorder->Begin("players");
    EXPECT_FALSE(recorder->IsRecording() || recorder->BeginThreeRunSequence());
    EXPECT_NE(Logged().find("disabled in non-development builds"), std::string::npos);
}

TEST_F(RecorderTest, ThreeRunsMakeOneBatch) {
    using Export = Recorder::Export;
    ASSERT_TRUE(recorder->TryBeginThreeRunSequence("Walk, run", 1, 0.5, Export::No, Export::Yes));
    EXPECT_FALSE(recorder->TryBeginThreeRunSequence("Walk", 1, 0, Export::No, Export::Yes));
    play->Wait(1.2);
    EXPECT_THROW(recorder->Begin("between the runs"), InvalidOperationError);
    play->Wait(3.2);
    EXPECT_FALSE(recorder->IsRepeatSequenceRunning());
    auto batch = recorder->LastBatchReport();
    ASSERT_FALSE(batch.is_null());
    EXPECT_EQ(batch["TotalSampleCount"], 180);
    EXPECT_EQ(batch["BudgetViolations"], (Texts{"run_1: budget_not_configured", "run_2: budget_not_configured", "run_3: budget_not_configured"}));
    EXPECT_EQ(Files(".json"), 1);
    EXPECT_NE(PerformanceScenarioBatchAggregator::CreateBatchCsv(batch).find("\naggregate,,\"Walk, run\",180,"), std::string::npos);

    // Others than these three, or in another order, don't belong together.
    std::vector<PerformanceScenarioReport> runs = batch["Runs"];
    for (int i : {0, 1, 2}) {
        runs[static_cast<std::size_t>(i)]["AverageGcBytesPerFrame"] = std::array{10.0, 999.0, 40.0}[static_cast<std::size_t>(i)];
        runs[static_cast<std::size_t>(i)]["GcAllocatedSampleCount"] = std::array{100, 0, 50}[static_cast<std::size_t>(i)];
    }
    EXPECT_EQ(PerformanceScenarioBatchAggregator::Aggregate("", runs)["WeightedAverageGcBytesPerFrame"], 20);
    std::swap(runs[1], runs[2]);
    EXPECT_THROW(PerformanceScenarioBatchAggregator::Aggregate("", runs), ArgumentError);
    runs.pop_back();
    EXPECT_THROW(PerformanceScenarioBatchAggregator::Aggregate("", runs), ArgumentError);

    ASSERT_TRUE(recorder->TryBeginThreeRunSequence("Walk", 1, 0, Export::No, Export::Yes));
    play->Wait(0.5);
    recorder->End(Export::No);
    play->Wait(0.1);
    EXPECT_FALSE(recorder->IsRepeatSequenceRunning()) << "somebody has ended it";
    EXPECT_TRUE(recorder->LastBatchReport().is_null());
}
