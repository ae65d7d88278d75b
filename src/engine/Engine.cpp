#include "engine/Engine.h"

#include <chrono>

#include "engine/Animator.h"
#include "engine/Clock.h"
#include "engine/Collider.h"
#include "engine/Component.h"
#include "engine/Hooks.h"
#include "engine/Input.h"
#include "engine/Scene.h"
#include "engine/Store.h"
#include "engine/Task.h"
#include "engine/Tween.h"
#include "engine/draw/Particles.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Controls.h"

namespace {

double handTime = 0;
bool isByHand = false;
double fixedDue = 0;
bool isQuitting = false;

}  // namespace

double Clock::RealTime() {
    using namespace std::chrono;
    static const auto start = steady_clock::now();
    return isByHand ? handTime : duration<double>(steady_clock::now() - start).count();
}

void Clock::DriveByHand(bool byHand) {
    if (byHand && !isByHand) handTime = RealTime();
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

void Engine::ResetStatics() {
    for (auto& [when, function] : StartHooks())
        if (when == AtStart::ResetStatics) function();
}

void Engine::Frame(double seconds) {
    ++Clock::frame;
    if (isByHand) Clock::Pass(seconds);
    Clock::unscaledDelta = static_cast<float>(seconds);
    Clock::unscaledTime += seconds;
    Clock::delta = std::min(Clock::unscaledDelta, Clock::longestDelta) * Clock::timeScale;
    Clock::time += Clock::delta;
    Clock::smoothDelta = Clock::smoothDelta == 0 ? Clock::delta : Clock::smoothDelta * 0.8f + Clock::delta * 0.2f;

    for (fixedDue += Clock::delta; fixedDue >= Clock::fixedDelta; fixedDue -= Clock::fixedDelta) {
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
    if (Screen::IsOpen()) Screen::Draw();
    Routines::Resume(Turn::EndOfFrame);
    if (Screen::IsOpen()) Screen::Present();
    Scenes::Swap();
    Store::EndFrame();
    Hooks::FreeDestroyed();
}

void Engine::Quit() { isQuitting = true; }
bool Engine::IsQuitting() { return isQuitting; }
