#include "platform/ProgressionJourney.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "engine/Clock.h"
#include "engine/DateTime.h"
#include "engine/Device.h"
#include "engine/NewId.h"
#include "engine/Utf.h"

constexpr std::size_t Capacity = 256;  // events that wait
constexpr std::size_t longestDetail = 100, longestStep = 75;  // characters
constexpr int MeasurementSchema = 3;

// ---- What is saved ----

static void ForEachMember(auto& state, const auto& visit) {
    visit("Schema", state.Schema);
    visit("CohortDate", state.CohortDate);
    visit("CohortKind", state.CohortKind);
    visit("CohortVersion", state.CohortVersion);
    visit("LaunchNumber", state.LaunchNumber);
    visit("RunNumber", state.RunNumber);
    visit("LaunchId", state.LaunchId);
    visit("LaunchEnd", state.LaunchEnd);
    visit("LastUtcMs", state.LastUtcMs);
    visit("Area", state.Area);
    visit("Step", state.Step);
    visit("Index", state.Index);
    visit("RunId", state.RunId);
    visit("RunMode", state.RunMode);
    visit("RunState", state.RunState);
    visit("RunOutcome", state.RunOutcome);
    visit("RunStep", state.RunStep);
    visit("RunFloor", state.RunFloor);
    visit("RunStartedUtcMs", state.RunStartedUtcMs);
    visit("CheckpointToken", state.CheckpointToken);
    visit("CheckpointRunId", state.CheckpointRunId);
}

std::string ProgressionJourney::Text() const {
    nlohmann::ordered_json text;
    ForEachMember(State, [&](const char* name, auto& member) { text[name] = member; });
    return text.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

static std::optional<DateTime> Day(const std::string& date) { return DateTime::Parse(date + "T00:00:00.0000000Z"); }

static std::optional<ProgressionJourney::Snapshot> Read(const std::string& saved) {
    ProgressionJourney::Snapshot state;
    try {
        const auto text = nlohmann::json::parse(saved);
        ForEachMember(state, [&](const char* name, auto& member) {
            const auto found = text.find(name);
            if (found == text.end() || found->is_null()) return;
            if (found->is_number_float()) throw Error(std::string(name) + " is no whole number");
            found->get_to(member);
        });
    } catch (const std::exception&) {
        return {};
    }
    constexpr std::int64_t most = 1'000'000'000;  // nobody starts it so often
    const bool isRun = state.RunState == "none" || state.RunState == "active" || state.RunState == "suspended" || state.RunState == "ended";
    const bool isCounted = state.LaunchNumber > 0 && state.LaunchNumber < most && state.RunNumber >= 0 && state.RunNumber < most;
    const bool isNamed = !state.LaunchId.empty() && !state.CohortKind.empty() && !state.CohortVersion.empty() && (state.RunNumber == 0 || !state.RunId.empty());
    const bool isSound = state.Schema == 2 && isRun && isCounted && isNamed && Day(state.CohortDate);
    return isSound ? std::optional(state) : std::nullopt;
}

ProgressionJourney::ProgressionJourney(const std::string& saved, bool isKnownPlayer) {
    const auto known = Read(saved);
    double gap = 0;
    if (known) {
        State = *known;
        previousLaunchId = State.LaunchId;
        previousLaunchEnd = State.LaunchEnd.empty() ? "unknown" : State.LaunchEnd;
        gap = Gap();
    } else {
        State.CohortDate = DateTime::UtcNow().Text("%Y-%m-%d");
        State.CohortKind = !saved.empty() ? "recovered_state" : isKnownPlayer ? "existing" : "new_or_reset";
        State.CohortVersion = Device::facts.version;
    }
    ++State.LaunchNumber;
    State.LaunchId = NewId();
    if (IsActive()) State.RunState = "suspended";
    if (known) Emit(State.Area, State.Step, State.Index, "app_returned", -1, {}, gap);
    State.LaunchEnd = "open";
    Record("app", "launch", -1, "launch_started");
}

// ---- Events ----

void ProgressionJourney::Record(std::string_view area, std::string_view step, int index, std::string_view action, int previousIndex, std::string_view detail) {
    if (action == "heartbeat" && (isPaused || hasQuit)) return;
    if (action == "reached" || action == "launch_started") {
        std::string nextArea(area), nextStep(step);  // they may be the present ones
        State.Area = std::move(nextArea), State.Step = std::move(nextStep), State.Index = index;
        area = State.Area, step = State.Step;
    }
    if (action == "revived" && IsActive()) State.RunOutcome.clear();
    Emit(area, step, index, action, previousIndex, detail);
}

bool ProgressionJourney::StageMilestone(std::string_view action, std::string_view detail) {
    if (!stageMilestones.emplace(action).second) return false;
    Record(State.Area, State.Step, State.Index, action, -1, detail);
    return true;
}

double ProgressionJourney::Gap() const {
    return std::max(0.0, (static_cast<double>(DateTime::UtcNow().UnixMilliseconds()) - static_cast<double>(State.LastUtcMs)) / 1000);
}

static std::string Start(std::string_view text, std::size_t longest) {
    return text.size() <= longest ? std::string(text) : ToText(ToCharacters(text).substr(0, longest));
}

static std::string StepLabel(std::string_view step, int index) {
    return Start(step.empty() ? "unknown" : step, longestStep) + (index < 0 ? "/step_unknown" : fmt::format("/step_{:02}", index));
}

void ProgressionJourney::Emit(std::string_view area, std::string_view step, int index, std::string_view action, int previousIndex,
                              std::string_view detail, double gap) {
    const DateTime now = DateTime::UtcNow();
    const auto days = static_cast<std::int64_t>((now.Date() - Day(State.CohortDate).value_or(now.Date())) / (24 * 3600));
    AnalyticsEvent event("ProgressionFunnel");
    auto add = [&](const char* name, AnalyticsEvent::Value value) { event.parameters.emplace_back(name, std::move(value)); };
    event.parameters.reserve(25);
    add("funnel_area", std::string(area));
    add("funnel_step", std::string(step));
    add("step_index", index);
    add("step_label", StepLabel(step, index));
    if (detail.empty()) add("previous_step_index", previousIndex);
    else add("action_detail", Start(detail, longestDetail));
    add("funnel_action", std::string(action));
    add("session_seconds", Clock::RealTime());
    add("funnel_schema", MeasurementSchema);
    add("cohort_date", State.CohortDate);
    add("cohort_kind", State.CohortKind);
    add("cohort_version", State.CohortVersion);
    add("cohort_day", std::max<std::int64_t>(days, 0));
    add("launch_number", State.LaunchNumber);
    add("launch_id", State.LaunchId);
    add("previous_launch_id", previousLaunchId);
    add("previous_launch_end", previousLaunchEnd);
    add("run_number", State.RunNumber);
    add("run_id", State.RunId);
    add("run_mode", State.RunMode);
    add("run_state", State.RunState);
    add("run_outcome", State.RunOutcome);
    add("occurred_at_ms", now.UnixMilliseconds());
    add("inactivity_seconds", gap);
    add("event_sequence", ++eventSequence);
    add("event_id", NewId());
    if (pending.size() == Capacity) pending.pop_front();
    pending.push_back(std::move(event));
    State.LastUtcMs = now.UnixMilliseconds();
}

// ---- Runs ----

void ProgressionJourney::EnterStage(const std::string& step, int floor, const std::string& mode, bool isDungeon, bool isLobby, bool isCheckpoint,
                                    const std::string& checkpointToken) {
    stageMilestones.clear();
    if (isDungeon) {
        const bool isLinked = !checkpointToken.empty() && checkpointToken == State.CheckpointToken && State.CheckpointRunId == State.RunId;
        if (isCheckpoint && !isLinked) EndRun("unlinked_checkpoint");
        const bool isResumed = isCheckpoint && isLinked && State.RunState == "suspended" && State.RunMode == mode;
        if (State.RunState == "suspended" && !isResumed) EndRun("replaced_after_restart");
        if (IsActive() && State.RunMode != mode) EndRun("mode_changed");
        State.RunStep = step, State.RunFloor = floor;

        if (isResumed) {
            State.RunState = "active", State.RunOutcome.clear();
            EmitOfRun("run_resumed");
        } else if (!IsActive()) {
            ++State.RunNumber;
            State.RunId = NewId();
            State.RunMode = mode, State.RunState = "active", State.RunOutcome.clear();
            State.RunStartedUtcMs = DateTime::UtcNow().UnixMilliseconds();
            EmitOfRun(isCheckpoint ? "run_started_checkpoint" : "run_started");
        } else if (isCheckpoint && !State.RunOutcome.empty()) {
            ResumeMemoryCheckpoint();
        }
    }
    if (isLobby && IsActive()) EndRun(State.RunOutcome.empty() ? "returned_to_lobby" : std::string(State.RunOutcome));
    Record("stage", step, floor, "reached");
}

void ProgressionJourney::SaveCheckpoint(const std::string& token) {
    if (!IsActive() || token.empty()) return;
    State.CheckpointToken = token, State.CheckpointRunId = State.RunId;
}

void ProgressionJourney::ResumeMemoryCheckpoint() {
    if (!IsActive()) return;
    State.RunOutcome.clear();
    EmitOfRun("checkpoint_resumed");
}

void ProgressionJourney::Result(const std::string& reason) {
    if (!IsActive() || State.RunOutcome == reason) return;
    State.RunOutcome = reason;
    EmitOfRun("run_result");
}

void ProgressionJourney::EndRun(const std::string& reason) {
    if (!IsActive() && State.RunState != "suspended") return;
    State.RunState = "ended", State.RunOutcome = reason;
    EmitOfRun("run_ended");
}

void ProgressionJourney::SceneExit(bool isClear) {
    if (IsActive()) EndRun(isClear ? "clear" : State.RunOutcome.empty() ? "scene_exit" : std::string(State.RunOutcome));
}

// ---- The process ----

void ProgressionJourney::Lifecycle(bool paused) {
    if (hasQuit || std::exchange(isPaused, paused) == paused) return;
    State.LaunchEnd = paused ? "backgrounded" : "open";
    Emit(State.Area, State.Step, State.Index, paused ? "backgrounded" : "foregrounded", -1, {}, paused ? 0 : Gap());
}

void ProgressionJourney::Quit() {
    if (std::exchange(hasQuit, true)) return;
    State.LaunchEnd = "quit_callback";
    Emit(State.Area, State.Step, State.Index, "app_quit");
}
