#include "tutorial/Lesson.h"

#include <nlohmann/json.hpp>

#include "characters/Player.h"
#include "data/NPCTypes.h"
#include "data/StringManager.h"
#include "dungeon/GridManager.h"
#include "engine/Asset.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Script.h"
#include "engine/Tween.h"
#include "flow/GameManager.h"
#include "framework/PelkorInput.h"
#include "meta/Infomation.h"
#include "platform/ProgressionFunnel.h"
#include "ui/RosterPanel.h"
#include "ui/TextController.h"
#include "ui/UIManager.h"
#include "world/Cage.h"

constexpr float statisticsFade = 0.3f, lastWordsTime = 3;  // s

// ---- Its steps ----

std::string Lesson::StepName() const {
    const std::string_view name = Class().name;
    return std::string(name.substr(0, name.rfind("Manager")));
}

void Lesson::tutorialTextIndex(int next) {
    if (next == step) return;
    const int before = std::exchange(step, next);
    ProgressionFunnel::Record("tutorial", StepName(), next, "reached", before);
}

void Lesson::Done(std::initializer_list<int> steps) {
    if (std::ranges::find(steps, step) != steps.end()) tutorialTextIndex(step + 1);
}

void Lesson::Reached() { ProgressionFunnel::Record("tutorial", StepName(), step, "reached", -1); }
void Lesson::Completed() { ProgressionFunnel::Record("tutorial", StepName(), step, "completed", -1); }

void Lesson::Rest() {
    StopPointing();
    Silence();
    waits = "";
}

// ---- Somebody speaks ----

bool Lesson::IsSpeaking() { return current && current->label && current->label->ThisObject().IsActive() && current->waits != std::string_view("hero"); }

static bool hasSpoken = false;
static const AtStart reset(AtStart::ResetStatics, [] { hasSpoken = false; });
bool Lesson::HasSpoken() { return hasSpoken; }

Text& Lesson::Label(Speaker speaker) {
    speech = &services.Ui->Get<SpeechPanel>();
    return speech->Open(speaker);
}

Lesson::Words Lesson::TextOf(std::string key, Words name) {
    return [key = std::move(key), name = std::move(name)] { return services.Strings->GetString(key, name ? name() : ""); };
}

// A window of his own lies over who speaks. Some speak in the roster. Whom he frees speaks first, and leaves in the dark.
static bool IsBusy(Speaker speaker) {
    if (services.Grid && services.Grid->npcCage && services.Grid->npcCage->IsOpen()) return true;
    const Ref<Object> top = services.Ui ? services.Ui->TopPopup() : nullptr;
    return top && (speaker != Speaker::Roster || !top->Find<RosterPanel>());
}

// They lie where somebody speaks.
static void FadeStatistics(float alpha) {
    const Ref<CanvasGroup> group = services.Ui ? services.Ui->statInfoCanvasGroup : nullptr;
    if (!group) return;
    Tweens::Kill(*group);
    Tween::Fade(*group, alpha, statisticsFade);
}

Routine Lesson::SayText(Speaker speaker, Words text, Hurry hurry) {
    if (IsBusy(speaker)) co_await While([speaker] { return IsBusy(speaker); });
    current = this;
    hasSpoken = true;
    waits = "";
    label = &Label(speaker);
    FadeStatistics(0);
    said = std::move(text), saidIn = TextTable::changes;
    co_await services.Texts->TextControl(label, {said()}, hurry == Hurry::Allowed);
    co_await NextFrame;
}

Routine Lesson::Say(Speaker speaker, std::string key, Words name, Hurry hurry) {
    co_await SayText(speaker, TextOf(std::move(key), std::move(name)), hurry);
    tutorialTextIndex(step + 1);
}

void Lesson::Translate() {
    if (said && label && std::exchange(saidIn, TextTable::changes) != TextTable::changes) label->Set(said());
}

void Lesson::Silence() {
    if (std::exchange(said, nullptr)) FadeStatistics(1);
    if (speech) speech->Close();
    if (label) label->Set("");
}

void Lesson::Hush() {
    Silence();
    tutorialTextIndex(step + 1);
}

Routine Lesson::WhileHeWalks() {
    const auto room = services.Grid->curMap;
    const double end = Clock::time + lastWordsTime;
    co_await HeroDid([end, room] { return Clock::time > end || services.Grid->curMap != room; });
    Silence();
}

bool Lesson::HasLeftCamp() { return services.Grid->curMap && !services.Grid->IsAtHome(); }

static std::string NameOf(DungeonMaster master) { return services.Strings->GetString(std::string(Name(master))); }
std::string Lesson::MasterName() { return NameOf(services.Progression->DungeonMasterType()); }
std::string Lesson::OtherMasterName() {
    return NameOf(services.Progression->DungeonMasterType() == DungeonMaster::Prince ? DungeonMaster::Princess : DungeonMaster::Prince);
}

// ---- And waits ----

WaitFor Lesson::Awaited(const char* what, std::function<bool()> isOver) {
    current = this;
    waits = what;
    return Until([this, isOver = std::move(isOver)] {
        Translate();
        if (speech && speech->IsSkipTouched()) return false;  // with the page his button would go
        const bool ends = isOver();
        if (ends) waits = "";
        return ends;
    });
}

// What is done in a window over the speech, or in a pause, turns no page, nor does the key that ends them.
std::function<bool()> Lesson::Touched() {
    return [this, wasHeard = true]() mutable {
        const bool isHeard = Clock::timeScale > 0 && !(speech && IsBusy(speech->speaker));
        return std::exchange(wasHeard, isHeard) && isHeard && PelkorInput::AnyInputPressedThisFrame();
    };
}

WaitFor Lesson::Press() {
    if (speech) speech->AskToReadOn();
    return Awaited("press", Touched());
}

WaitFor Lesson::Moment() {
    const double end = Clock::time + lastWordsTime;
    return Awaited("press", [end, isTouched = Touched()] { return isTouched() || Clock::time > end; });
}

WaitFor Lesson::HeroDid(std::function<bool()> what) { return Awaited("hero", std::move(what)); }
WaitFor Lesson::HeroCame(std::function<bool()> there) {
    const Vec2 start = services.Game->CurPlayer()->ThisObject().Position();
    return HeroDid([this, start, there = std::move(there)] {
        if (services.Game->CurPlayer()->ThisObject().Position() != start) Silence();
        return there();
    });
}
WaitFor Lesson::Answered(std::function<bool()> what) { return Awaited("answer", std::move(what)); }

// ---- Hands ----

Object& PointingHand(Vec2 place, Object* parent) { return Assets::Template("PointingHand").Copy(place, 0, parent); }

Object& PointingHand(const Object& what, Object* parent) {
    const Vec2 place = what.Position();
    if (place.y < static_cast<float>(services.Grid->numOfY) - 1.5f) return PointingHand(place + Vec2{0, 2}, parent);
    Object& hand = PointingHand(place - Vec2{0, 0.9f}, parent);  // what is in the upper wall
    hand.LocalScale({1, -1});
    return hand;
}

void Lesson::Point(Vec2 place) { points.emplace_back(&PointingHand(place)); }
void Lesson::PointAt(const Object& what) { points.emplace_back(&PointingHand(what)); }

void Lesson::StopPointing() {
    for (; !points.empty(); points.pop_back())
        if (points.back()) points.back()->Destroy();
}

Routine Lesson::SendToFire(std::function<bool()> wasThere) {
    constexpr float longest = 3;  // s, until a fire that was left for him lies there
    const auto fire = [room = services.Grid->curMap] { return room && !room->playerSelectList.empty() ? room->playerSelectList.front() : nullptr; };
    for (const double end = Clock::time + longest; !fire() && Clock::time < end;) co_await NextFrame;
    tutorialTextIndex(step + 1);  // from now on he can go there
    const int here = step;
    if (const Ref<Object> goal = fire()) {
        PointAt(*goal);
        co_await HeroCame([this, here, wasThere = std::move(wasThere)] { return step > here || wasThere(); });
        StopPointing();
    }
    Silence();
    tutorialTextIndex(here + 1);
}

// ---- For programs that play ----

struct GuideState {
    static void Add(nlohmann::json& state) {
        const Ref<Lesson> guide = Lesson::current;
        if (!guide) return;
        const std::string text = guide->label && guide->label->ThisObject().IsActive() ? guide->label->Get() : "";
        if (*guide->waits || !text.empty()) state["guide"] = {{"name", guide->StepName()}, {"step", guide->step}, {"text", text}, {"waits", guide->waits}};
    }
};
static const ScriptState guideState(&GuideState::Add);
