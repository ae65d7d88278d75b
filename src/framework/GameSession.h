#pragma once

#include "engine/Task.h"
#include "framework/Disposable.h"
#include "framework/EventBus.h"
#include "framework/GameClock.h"
#include "framework/MapAssetRepository.h"
#include "framework/PoolService.h"
#include "framework/SceneFlow.h"
#include "framework/TickScheduler.h"

// Owns what ends with a session, and disposes it newest first.
class SessionResourceScope : public IDisposable, public std::enable_shared_from_this<SessionResourceScope> {
public:
    template <class T>
    std::shared_ptr<T> Own(std::shared_ptr<T> resource) {
        Add(resource);
        return resource;
    }
    bool Release(const Handle& resource);  // ends it now; false when it is not owned
    int OwnedResourceCount() const { return static_cast<int>(owned.size()); }
    void Dispose() override;
    Task<> DisposeAsync(std::shared_ptr<IAssetProvider> assetProvider, CancellationToken token = {});

private:
    void Add(const Handle& resource);
    std::vector<Handle> owned;
    bool isDisposed = false;
};

// The services that one gameplay scene works with. Clock, ticks, pools, assets and scenes live as long as the process;
// events, lifetime and maps are the session's own.
struct GameSessionContext {
    GameSessionContext(std::shared_ptr<IEventBus> events, std::shared_ptr<IGameClock> clock, Ref<TickScheduler> ticks,
                       Ref<PoolService> pools, std::shared_ptr<IAssetProvider> assets, std::shared_ptr<ISceneFlow> scenes,
                       std::shared_ptr<const PoolRuntimeSettings> poolSettings = nullptr,
                       std::shared_ptr<SessionResourceScope> lifetime = nullptr);

    std::shared_ptr<IEventBus> Events;
    std::shared_ptr<IGameClock> Clock;
    Ref<TickScheduler> Ticks;
    Ref<PoolService> Pools;
    std::shared_ptr<IAssetProvider> Assets;
    std::shared_ptr<ISceneFlow> Scenes;
    std::shared_ptr<const PoolRuntimeSettings> PoolSettings;
    std::shared_ptr<SessionResourceScope> Lifetime;
    std::shared_ptr<MapAssetRepository> Maps;
};
