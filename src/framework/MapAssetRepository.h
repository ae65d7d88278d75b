#pragma once

#include <optional>

#include "framework/AssetProvider.h"
#include "framework/Disposable.h"

// Keeps a room template in memory while a room is made from it. One that is pending waits for a decision: Commit lets
// the room before it go, Abort (and Dispose) makes that one current again. Each happens once.
class IMapAssetLease : public IDisposable {
public:
    virtual bool IsPending() const = 0;
    virtual void Commit() = 0;
    virtual void Abort() = 0;
};
using MapLease = std::shared_ptr<IMapAssetLease>;

// A prefetch stays wanted until all who began it have disposed theirs.
class IMapPrefetchOperation : public IDisposable {
public:
    virtual const ::MapId& MapId() const = 0;
    virtual Task<> Completion() const = 0;
};

// The room templates of one game session: the current one and one that is loaded ahead. A newer request makes an older
// one fail, so a late answer never replaces what came after it.
class MapAssetRepository : public IDisposable, public std::enable_shared_from_this<MapAssetRepository> {
public:
    explicit MapAssetRepository(std::shared_ptr<IAssetProvider> assets);

    const std::optional<MapId>& CurrentId() const { return currentId; }
    const std::optional<MapId>& PrefetchedId() const { return prefetchedId; }
    Ref<Object> CurrentTemplate() const;

    Ref<Object> LoadCurrent(const MapId& map);  // at once, with a provider that can
    Task<Ref<Object>> LoadCurrentAsync(MapId map, CancellationToken token = {});
    Task<> PrefetchAsync(MapId map, CancellationToken token = {});
    std::shared_ptr<IMapPrefetchOperation> BeginPrefetch(const MapId& map, CancellationToken token = {});

    // None when the map is neither current nor loaded ahead.
    Ref<Object> TryGetPrepared(const MapId& map) const;
    Ref<Object> TryPromotePrefetched(const MapId& map);
    struct Promotion { Ref<Object> room; MapLease lease; };
    Promotion TryPromotePrefetchedWithLease(const MapId& map);

    MapLease RetainCurrent(const MapId& map);
    MapLease BeginCurrentRetirement();  // committing it lets the present template go, if it is still current then
    void RetireCurrent();
    void ReleasePrefetched();
    void Dispose() override;

private:
    struct Current;  // a template that is current, or was and is still held by a lease
    struct Lease;
    struct Operation;
    using CurrentPtr = std::shared_ptr<Current>;

    bool IsCurrent(const MapId& map) const { return currentId == map && CurrentTemplate(); }
    bool IsPrefetched(const MapId& map) const { return prefetchedId == map && prefetched; }
    void ThrowIfDisposed() const;
    void ThrowIfSuperseded(const MapId& map, std::int64_t request) const;
    std::int64_t SupersedeCurrentRequests();
    Ref<Object> Owned(const MapId& map);  // the current one, or the prefetched one made current; none
    Ref<Object> Install(const MapId& map, AssetHandle handle, std::int64_t request);
    void RetireCurrentHandle();
    Ref<Object> PromotePrefetched();
    void ReleaseLease(const CurrentPtr& held);
    void AbortPromotion(const CurrentPtr& promoted, const CurrentPtr& previous);
    void DropPrefetched();
    Task<Ref<Object>> LoadCurrentInternal(MapId map, std::int64_t request, CancellationToken token);
    Task<> Prefetch(MapId map, std::int64_t generation, CancellationToken token);
    void ReleaseReservation(const MapId& map, std::int64_t generation);

    std::shared_ptr<IAssetProvider> assets;
    CurrentPtr current;
    AssetHandle prefetched;
    std::optional<MapId> currentId, prefetchedId;
    std::int64_t currentRequest = 0, prefetchGeneration = 0;
    Task<Ref<Object>> loading;                // the running load of the current map
    std::optional<MapId> loadingId;
    Task<> prefetching;
    std::optional<MapId> prefetchingId;
    std::int64_t reservedGeneration = 0;      // the prefetch that the outstanding operations want
    int reservations = 0;
    bool isDisposed = false;
};
