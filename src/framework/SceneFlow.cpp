/*
 * Loads and unloads scenes as tasks that poll the engine each turn and throw on failure, and
 * prepares the game session for a scene. That preparation chooses by scene name between a fresh
 * session and none, waits for the change, and reports the outcome through a callback instead of an
 * exception.
 */
#include "framework/SceneFlow.h"

#include "engine/Scene.h"
#include "framework/Logger.h"
#include "framework/PelkorBootstrap.h"

SceneRoute::SceneRoute(std::string sceneName, bool additive) : SceneName(std::move(sceneName)), Additive(additive) {
    // Tests the member, since the parameter has been moved from. An empty name and one of blanks
    // alone both give npos.
    if (SceneName.find_first_not_of(" \t\r\n") == std::string::npos) throw ArgumentError("sceneName", "Scene name cannot be empty.");
}

// A name that is not listed here makes PrepareForScene end the running session.
bool SceneRouteCatalog::RequiresGameSession(std::string_view sceneName) {
    return sceneName == GameSceneName || sceneName == Tutorial1SceneName || sceneName == Tutorial2SceneName;
}

Task<> EngineSceneFlow::LoadAsync(SceneRoute route, CancellationToken token) {
    token.ThrowIfCancelled();
    SceneLoad load = Scenes::LoadAsync(route.SceneName, route.Additive ? SceneMode::Add : SceneMode::Replace);
    if (!load) throw InvalidOperationError("Unable to start loading scene '" + route.SceneName + "'.");
    while (!load.IsDone() && !load.HasFailed()) co_await NextTurn;
    if (load.HasFailed()) throw InvalidOperationError("Unable to load scene '" + route.SceneName + "': " + load.Problem());
    // The token is not looked at while the scene loads. A cancellation in that time throws only
    // here, with the scene already loaded.
    token.ThrowIfCancelled();
}

Task<> EngineSceneFlow::UnloadAsync(std::string sceneName, CancellationToken token) {
    token.ThrowIfCancelled();
    auto isOpen = [](const std::string& name) {
        for (const Scene& scene : Scenes::All())
            if (scene.name == name) return true;
        return false;
    };
    // Without this check a scene that is not open would pass the wait below at once and look
    // unloaded.
    if (!isOpen(sceneName)) throw InvalidOperationError("Unable to unload scene '" + sceneName + "'.");
    Scenes::Unload(sceneName);
    while (isOpen(sceneName)) co_await NextTurn;
    token.ThrowIfCancelled();
}

Routine GameSessionBinding::PrepareForScene(std::string sceneName, std::function<void(bool)> completed) {
    constexpr const char* context = "LegacyGameSessionBinding";
    // Stays true when there is no bootstrap, so the scene may go ahead without a session.
    bool isReady = true;
    if (Ref<PelkorBootstrap> bootstrap = PelkorBootstrap::CompatibilityCurrent()) {
        // Stays empty when the call below throws, which is why each later test asks for the task
        // first.
        Task<> swap;
        try {
            swap = SceneRouteCatalog::RequiresGameSession(sceneName) ? bootstrap->RestartGameSessionAsync()
                                                                     : bootstrap->EndGameSessionAsync();
        } catch (const std::exception& error) {
            Logger::Error(std::string("게임 세션 전환을 시작하지 못했습니다: ") + error.what(), context);
            isReady = false;
        }
        while (swap && !swap.IsCompleted()) co_await NextFrame;
        // A cancelled change is only a warning, a faulted one an error, but both report false.
        if (swap && swap.IsCancelled()) {
            Logger::Warning("'" + sceneName + "' 씬의 게임 세션 준비가 취소됐습니다.", context);
            isReady = false;
        } else if (swap && swap.IsFaulted()) {
            Logger::Error("'" + sceneName + "' 씬의 게임 세션 준비에 실패했습니다: " + swap.FailureText(), context);
            isReady = false;
        }
    }
    // Success and failure both end here, so the caller hears back once. Calling an empty
    // std::function would throw.
    if (completed) completed(isReady);
}
