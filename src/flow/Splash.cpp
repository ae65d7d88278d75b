#include "flow/Splash.h"

#include <fmt/format.h>

#include "data/StringManager.h"
#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/draw/Screen.h"
#include "flow/TransitionManager.h"
#include "framework/GameTitle.h"
#include "framework/Logger.h"
#include "framework/SceneFlow.h"
#include "meta/Infomation.h"
#include "tutorial/Guides.h"
#include "world/SoundManager.h"

COMPONENT(Splash);

// Seconds. Nobody waits longer for his game than the name needs to be read.
constexpr float openingTime = 0.3f, lastStretch = 0.25f;

Splash::Splash() = default;

bool Splash::TryResolveRuntimeDependencies() const {
    const bool hasTransition(services.Transitions), hasSound(services.Sound), hasProfile(services.Progression);
    if (hasTransition && hasSound && hasProfile) return true;
    auto word = [](bool found) { return found ? "True" : "False"; };
    Logger::Error(
        fmt::format("[Splash] 필수 런타임 의존성을 찾지 못해 씬 로딩을 중단합니다. TransitionManager={}, "
                    "SoundManager={}, Infomation={}",
                    word(hasTransition), word(hasSound), word(hasProfile)));
    return false;
}

void Splash::OnFirstFrame() {
    if (!TryResolveRuntimeDependencies()) return;
    services.Transitions->ScreenFadeInBlack(TransitionManager::quickFade);
    services.Sound->BGMPlay(services.Sound->splashBGM);
    Screen::Introduce(GameTitle, "UI_Emblem");
    if (titleText) titleText->Set(GameTitle);
    if (versionText) versionText->Set("Ver. " + Device::facts.version);
    const char* guides[] = {SceneRouteCatalog::Tutorial1SceneName, SceneRouteCatalog::Tutorial2SceneName};
    const int tutorial = std::max(services.Progression->tutorial(), 0);
    const bool isGuided = Guides::areOn && tutorial < 2;
    Start(LoadAsyncSceneReady(isGuided ? guides[tutorial] : SceneRouteCatalog::GameSceneName));
}

Routine Splash::LoadAsyncSceneReady(std::string sceneName) {
    if (!TryResolveRuntimeDependencies()) co_return;
    loadSlider->Value(0);
    co_await Seconds(openingTime);

    co_await services.Transitions->HandOver({.scene = sceneName, .mayEnter = [this](float progress) {
        const float filled = loadSlider->Value() + static_cast<float>(Clock::unscaledDelta / lastStretch);
        loadSlider->Value(std::max(loadSlider->Value(), std::min(filled, progress < 0.9f ? progress : 1)));
        return loadSlider->Value() >= 1;
    }});
}
