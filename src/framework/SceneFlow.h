#pragma once

#include <string>

#include "engine/Cancellation.h"
#include "engine/Routine.h"
#include "engine/Task.h"

struct SceneRoute {
    explicit SceneRoute(std::string sceneName, bool additive = false);
    bool operator==(const SceneRoute&) const = default;
    std::string ToString() const { return Additive ? SceneName + " (Additive)" : SceneName; }

    std::string SceneName;
    bool Additive;
};

struct SceneRouteCatalog {
    static constexpr const char* BootstrapSceneName = "Bootstrap";
    static constexpr const char* SplashSceneName = "0.Splash";
    static constexpr const char* Tutorial1SceneName = "1.Tutorial";
    static constexpr const char* Tutorial2SceneName = "2.Tutorial";
    static constexpr const char* GameSceneName = "Game";
    static bool RequiresGameSession(std::string_view sceneName);
};

class ISceneFlow {
public:
    virtual ~ISceneFlow() = default;
    virtual Task<> LoadAsync(SceneRoute route, CancellationToken token = {}) = 0;
    virtual Task<> UnloadAsync(std::string sceneName, CancellationToken token = {}) = 0;
};

// A load runs to its end in any case; that it was cancelled is said afterwards.
class EngineSceneFlow : public ISceneFlow, public std::enable_shared_from_this<EngineSceneFlow> {
public:
    Task<> LoadAsync(SceneRoute route, CancellationToken token = {}) override;
    Task<> UnloadAsync(std::string sceneName, CancellationToken token = {}) override;
};

// The gate that every scene change passes before the next scene becomes active: it gives a gameplay scene a session of
// its own and ends the session for any other. `completed` hears whether that worked; if not, the scene must not change.
class GameSessionBinding {
public:
    static Routine PrepareForScene(std::string sceneName, std::function<void(bool)> completed = {});
};
