#include "engine/Engine.h"

#include <algorithm>
#include <chrono>
#include <thread>

#include "engine/Animator.h"
#include "engine/Clock.h"
#include "engine/Collider.h"
#include "engine/Component.h"
#include "engine/Device.h"
#include "engine/Hooks.h"
#include "engine/Input.h"
#include "engine/InputDevices.h"
#include "engine/Log.h"
#include "engine/Pace.h"
#include "engine/Scene.h"
#include "engine/SecondStart.h"
#include "engine/Sound.h"
#include "engine/Store.h"
#include "engine/Task.h"
#include "engine/Tween.h"
#include "engine/draw/Particles.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Controls.h"

namespace {

constexpr double steadyRate = 60;  // frames a second, about, when fewer pictures come
double handTime = 0, ahead = 0;  // s; `ahead` is what time driven by hand has gained on the device's clock
bool isByHand = false;
double fixedDue = 0;
bool isQuitting = false;
std::optional<Pace> pace;  // while the main loop runs
bool hasPicture = true;    // the running frame
bool isPresented = false;  // the display took the last frame's picture
std::vector<AnyTask> lastTasks;  // that must end before the process does

const AtStart reset(AtStart::ResetStatics, [] {
    fixedDue = 0, isQuitting = false;
    lastTasks.clear();
    Clock::timeScale = 1, Clock::smoothDelta = 0;
});

double DeviceTime() {
    using namespace std::chrono;
    static const auto start = steady_clock::now();
    return duration<double>(steady_clock::now() - start).count();
}

}  // namespace

double Clock::RealTime() { return isByHand ? handTime : DeviceTime() + ahead; }

void Clock::DriveByHand(bool byHand) {
    if (byHand && !isByHand) handTime = RealTime();
    if (!byHand && isByHand) ahead = handTime - DeviceTime();
    isByHand = byHand;
}
bool Clock::IsDrivenByHand() { return isByHand; }
void Clock::Pass(double seconds) { handTime += seconds; }

// Noted while static objects are made, so the list itself must be made on first use.
static std::vector<std::pair<AtStart::When, void (*)()>>& StartHooks() {
    static std::vector<std::pair<AtStart::When, void (*)()>> hooks;
    return hooks;
}
AtStart::AtStart(When when, void (*function)()) { StartHooks().emplace_back(when, function); }

static void RunStartHooks(AtStart::When due) {
    for (auto& [when, function] : StartHooks()) {
        if (when != due) continue;
        try {
            function();
        } catch (...) {
            LogException("start");
        }
    }
}

void Engine::ResetStatics() { RunStartHooks(AtStart::ResetStatics); }

void Engine::Open(const Settings& settings) {
    Store::Open(settings.save);
    if (!settings.noGraphics) Screen::Open(settings.width, settings.height, settings.offscreen);
    if (!settings.noSound) SoundDevice::Open();
    RunStartHooks(AtStart::BeforeFirstScene);
    const SceneLoad first = Scenes::LoadAsync(settings.firstScene);
    Scenes::Swap();
    if (Scenes::Current().name.empty()) throw Error("there is nothing to start with: " + first.Problem());
    RunStartHooks(AtStart::AfterFirstScene);
}

bool Engine::HasPicture() { return hasPicture; }

static void SleepUntil(double time) {
    const double rest = time - Clock::RealTime();
    if (rest > 0) std::this_thread::sleep_for(std::chrono::duration<double>(rest));
}

void Engine::Run() {
    pace.emplace();
    for (double last = Clock::RealTime(); !isQuitting;) {
        if (InputDevices::SleepWhileHidden()) last = Clock::RealTime();
        InputDevices::NoticeSleep();
        SecondStart::Answer();
        const double now = Clock::RealTime(), passed = now - std::exchange(last, now);
        // Steps and blows wait for the next frame, so a device that draws slowly leaves out pictures, not frames.
        const int frames = passed > Clock::longestDelta ? 1 : std::max(static_cast<int>(std::lround(passed * steadyRate)), 1);
        for (int left = frames; left > 0 && !isQuitting; --left) {
            hasPicture = left == 1;
            Frame(passed / frames);
        }
        hasPicture = true;
        SleepUntil(pace->Next(Clock::RealTime(), isPresented, Device::targetFrameRate, Device::facts.refreshRate));
    }
    pace.reset();
}

void Engine::EndAfter(const AnyTask& task) {
    std::erase_if(lastTasks, [](auto& other) { return other.IsCompleted(); });
    lastTasks.push_back(task);
}

void Engine::Close() {
    isQuitting = true;
    Hooks::ForAll([](Component& component, bool) { component.OnApplicationQuit(); }, true);
    Scenes::Close();
    constexpr double patience = 10;  // s, for a service that doesn't answer
    const double end = DeviceTime() + patience;
    for (std::size_t i = 0; i < lastTasks.size(); ++i) {  // one can bring another
        while (!lastTasks[i].IsCompleted() && DeviceTime() < end) {
            Tasks::RunContinuations();
            if (!lastTasks[i].IsCompleted()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        if (!lastTasks[i].IsCompleted()) Log::Error("the game ends, though some of its work hasn't");
    }
    lastTasks.clear();
    Hooks::FreeDestroyed();
    SoundDevice::Close();
    Screen::Close();
    Store::Close();
}

void Engine::Frame(double seconds) {
    ++Clock::frame;
    if (isByHand) Clock::Pass(seconds);
    Clock::unscaledDelta = static_cast<float>(seconds);
    Clock::unscaledTime += seconds;
    const double passed = std::min<double>(seconds, Clock::longestDelta) * Clock::timeScale;
    Clock::delta = static_cast<float>(passed);
    Clock::time += passed;
    Clock::smoothDelta = Clock::smoothDelta == 0 ? Clock::delta : Clock::smoothDelta * 0.8f + Clock::delta * 0.2f;

    for (fixedDue += Clock::delta; fixedDue >= Clock::fixedDelta && Clock::timeScale > 0; fixedDue -= Clock::fixedDelta) {
        Hooks::FixedTicks();
        Contacts::Step();
        Routines::Resume(Turn::FixedStep);
    }
    Input::Update();
    Interface::Update();
    Tasks::RunContinuations();
    Hooks::FirstFrames();
    Hooks::Ticks();
    Tweens::Update();
    Routines::Resume(Turn::Frame);
    Animators::Update();
    ParticleSystem::UpdateAll();
    Hooks::LateTicks();
    const bool isShown = hasPicture && Screen::IsOpen() && !Screen::isOnDemand;
    if (isShown) Screen::Draw(false);
    if (hasPicture) Routines::Resume(Turn::EndOfFrame);
    if (isShown && pace) SleepUntil(pace->HandOver(Clock::RealTime()));
    isPresented = isShown && Screen::Present();
    Scenes::Swap();
    Store::EndFrame();
    Hooks::FreeDestroyed();
}

void Engine::Quit() { isQuitting = true; }
bool Engine::IsQuitting() { return isQuitting; }
