#include "flow/Splash.h"

#include <fmt/format.h>

#include "data/Infomation.h"
#include "data/StringManager.h"
#include "engine/Device.h"
#include "engine/Scene.h"
#include "engine/Tween.h"
#include "engine/draw/Screen.h"
#include "flow/TransitionManager.h"
#include "framework/Logger.h"
#include "framework/SceneFlow.h"
#include "world/SoundManager.h"

COMPONENT(Splash);

// Seconds. Nobody waits longer for his game than the name needs to be read.
constexpr float openingTime = 0.3f, lastStretch = 0.25f;
constexpr float curtainTime = TransitionManager::quickFade;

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
    services.Transitions->ScreenFadeInBlack(curtainTime);
    services.Sound->BGMPlay(services.Sound->splashBGM);
    Screen::Introduce(services.Strings->GetString("GameTitle"), "UI_Emblem");
    if (versionText) versionText->Set("Ver. " + Device::facts.version);
    const char* guides[] = {SceneRouteCatalog::Tutorial1SceneName, SceneRouteCatalog::Tutorial2SceneName};
    const int tutorial = std::max(services.Progression->tutorial(), 0);
    const bool isGuided = tutorial < 2 && Scenes::Exists(guides[tutorial]);  // STAND-IN: their scenes
    Start(LoadAsyncSceneReady(isGuided ? guides[tutorial] : SceneRouteCatalog::GameSceneName));
}

Routine Splash::LoadAsyncSceneReady(std::string sceneName) {
    if (!TryResolveRuntimeDependencies()) co_return;
    loadSlider->Value(0);
    co_await Seconds(openingTime);

    services.Progression->prevSceneName = Scenes::Current().name;
    SceneLoad load = Scenes::LoadAsync(sceneName);
    load.AllowActivation(false);
    while (!load.HasFailed() && load.Progress() < 0.9f) {
        loadSlider->Value(std::max(loadSlider->Value(), load.Progress()));
        co_await NextFrame;
    }
    if (load.HasFailed()) {
        Logger::Error("[Splash] " + load.Problem());
        co_return;
    }
    co_await Tween::Value(*loadSlider, 1, lastStretch).Finished();

    if (services.Transitions->isTransition)
        co_await While([] { return services.Transitions->isTransition; });  // it still opens
    services.Transitions->ScreenFadeOutBlack(curtainTime);
    co_await Seconds(curtainTime);
    Tweens::KillAll();
    bool isReady = false;
    co_await GameSessionBinding::PrepareForScene(sceneName, [&](bool ready) { isReady = ready; });
    if (isReady) load.AllowActivation(true);
}
