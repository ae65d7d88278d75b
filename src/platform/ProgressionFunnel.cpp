#include "platform/ProgressionFunnel.h"

#include "dungeon/AbyssRun.h"
#include "dungeon/GridManager.h"
#include "engine/Engine.h"
#include "framework/Logger.h"
#include "platform/ProgressionJourney.h"

static std::optional<ProgressionJourney> journey;
static bool isDirty = false;
static Saved<std::string> StateKey{"Pelkor.ProgressionJourney.v2"};

// Nobody who plays may notice that something went wrong here.
static void Guarded(const auto& work) {
    try {
        if (!journey) {
            journey.emplace(StateKey(), Store::Has("Tutorial") || Store::Has("PlayTimer"));
            isDirty = true;
        }
        work();
    } catch (const std::exception& error) {
        Logger::Warning(std::string("[Analytics] Progression tracking deferred: ") + error.what());
    }
}

static void Change(const auto& work) {
    Guarded([&] {
        work();
        isDirty = true;
    });
}

// What decides how a run counts after a restart is written with this frame. A write that waited for the disk would cost one.
static void ChangeAndStore(const auto& work) {
    Change(work);
    ProgressionFunnel::Persist();
}

static const AtStart reset(AtStart::ResetStatics, [] {
    journey.reset();
    isDirty = ProgressionFunnel::AnalyticsReady = false;
});
static const AtStart initialize(AtStart::BeforeFirstScene, &ProgressionFunnel::Persist);

void ProgressionFunnel::Persist() {
    Guarded([] {
        if (std::exchange(isDirty, false)) StateKey = journey->Text();
    });
}

void ProgressionFunnel::Record(std::string_view area, std::string_view step, int index, std::string_view action, int previousIndex) {
    Change([&] { journey->Record(area, step, index, action, previousIndex); });
}

void ProgressionFunnel::RecordCurrent(std::string_view action, std::string_view detail) {
    Change([&] { journey->Record(journey->State.Area, journey->State.Step, journey->State.Index, action, -1, detail); });
}

void ProgressionFunnel::StageMilestone(std::string_view action, std::string_view detail) {
    Guarded([&] { isDirty |= journey->StageMilestone(action, detail); });
}

void ProgressionFunnel::EnterStage(const std::string& step, int floor, const std::string& mode, bool isDungeon, bool isLobby, bool isCheckpoint) {
    ChangeAndStore([&] { journey->EnterStage(step, floor, mode, isDungeon, isLobby, isCheckpoint, isCheckpoint ? CheckpointToken() : ""); });
}

void ProgressionFunnel::CheckpointSaved() { ChangeAndStore([] { journey->SaveCheckpoint(CheckpointToken()); }); }
void ProgressionFunnel::ResumeMemoryCheckpoint() { ChangeAndStore([] { journey->ResumeMemoryCheckpoint(); }); }
void ProgressionFunnel::Result(const std::string& reason) { ChangeAndStore([&] { journey->Result(reason); }); }
void ProgressionFunnel::EndRun(const std::string& reason) { ChangeAndStore([&] { journey->EndRun(reason); }); }
void ProgressionFunnel::SceneExit(bool isClear) { ChangeAndStore([&] { journey->SceneExit(isClear); }); }
void ProgressionFunnel::RecordLifecycle(bool isPaused) { ChangeAndStore([&] { journey->Lifecycle(isPaused); }); }
void ProgressionFunnel::Quit() { ChangeAndStore([] { journey->Quit(); }); }

const AnalyticsEvent* ProgressionFunnel::Peek() { return journey && !journey->pending.empty() ? &journey->pending.front() : nullptr; }
void ProgressionFunnel::Acknowledge(const AnalyticsEvent* event) { if (event && event == Peek()) journey->pending.pop_front(); }

std::string ProgressionFunnel::CheckpointToken() {
    if (!AbyssRun::date.IsStored()) return "";
    return AbyssRun::date() + "/" + std::to_string(GridManager::AbyssMiddleSaveSelectedStage) + "/" + std::to_string(AbyssRun::floor);
}
