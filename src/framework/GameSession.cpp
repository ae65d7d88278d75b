/*
 * Ties the lifetime of resources to a session. The scope collects handles through Own and ends
 * them newest first; the context bundles the services and puts its map repository under such a
 * scope. Disposing the scope therefore ends the maps as well.
 */
#include "framework/GameSession.h"

#include <algorithm>

void SessionResourceScope::Add(const Handle& resource) {
    if (!resource) throw ArgumentNullError("resource");
    if (isDisposed) {
        // A latecomer is ended at once, as no later Dispose would reach it.
        resource->Dispose();
        throw DisposedError("SessionResourceScope");
    }
    owned.push_back(resource);
}

bool SessionResourceScope::Release(const Handle& resource) {
    auto found = std::find(owned.rbegin(), owned.rend(), resource);
    if (!resource || found == owned.rend()) return false;
    Handle released = *found;
    // The base of a reverse iterator lies one past its element, hence the step: in A, B, C with B
    // found, this erases B and not C. It happens before Dispose, so a call back into the scope
    // does not find the entry again.
    owned.erase(std::next(found).base());
    released->Dispose();
    return true;
}

void SessionResourceScope::Dispose() {
    // The flag and the emptied list come first: a resource that calls back meets a disposed scope
    // that owns nothing.
    if (std::exchange(isDisposed, true)) return;
    auto resources = std::exchange(owned, {});
    for (auto resource = resources.rbegin(); resource != resources.rend(); ++resource) {
        try {
            (*resource)->Dispose();
        } catch (...) {
            LogException("SessionResourceScope");
        }
    }
}

Task<> SessionResourceScope::DisposeAsync(std::shared_ptr<IAssetProvider> assetProvider, CancellationToken token) {
    Dispose();
    if (assetProvider) co_await assetProvider->ReleaseUnusedAsync(token);
}

template <class T>
static T Needed(T service, const char* name) {
    if (!service) throw ArgumentNullError(name);
    return service;
}

// Only poolSettings and lifetime may be null. Assets and Lifetime are declared before Maps and so
// are ready when it is made from them.
GameSessionContext::GameSessionContext(std::shared_ptr<IEventBus> events, std::shared_ptr<IGameClock> clock,
                                       Ref<TickScheduler> ticks, Ref<PoolService> pools, std::shared_ptr<IAssetProvider> assets,
                                       std::shared_ptr<ISceneFlow> scenes, std::shared_ptr<const PoolRuntimeSettings> poolSettings,
                                       std::shared_ptr<SessionResourceScope> lifetime)
    : Events(Needed(events, "events")), Clock(Needed(clock, "clock")), Ticks(Needed(ticks, "ticks")),
      Pools(Needed(pools, "pools")), Assets(Needed(assets, "assets")), Scenes(Needed(scenes, "scenes")),
      PoolSettings(std::move(poolSettings)), Lifetime(lifetime ? lifetime : std::make_shared<SessionResourceScope>()),
      Maps(Lifetime->Own(std::make_shared<MapAssetRepository>(Assets))) {}
