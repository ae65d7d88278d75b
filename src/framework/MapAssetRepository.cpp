#include "framework/MapAssetRepository.h"

#include <fmt/format.h>

struct MapAssetRepository::Current {
    MapId id;
    AssetHandle handle;
    int leases = 0;
    bool isCurrent = true;
};

struct MapAssetRepository::Lease : IMapAssetLease {
    using Action = std::function<void()>;
    Lease(bool isPending, Action release, Action commit = {}, Action abort = {})
        : isPending(isPending), release(std::move(release)), commit(std::move(commit)), abort(std::move(abort)) {}
    ~Lease() override { Abort(); }

    bool IsPending() const override { return isPending; }
    void Commit() override {
        if (!std::exchange(isPending, false)) return;
        abort = {};
        if (auto action = std::exchange(commit, {})) action();
    }
    void Abort() override {
        if (std::exchange(isPending, false)) {
            commit = {};
            if (auto action = std::exchange(abort, {})) action();
        }
        if (auto action = std::exchange(release, {})) action();
    }
    void Dispose() override { Abort(); }

    bool isPending;
    Action release, commit, abort;
};

struct MapAssetRepository::Operation : IMapPrefetchOperation {
    Operation(::MapId map, Task<> completion, std::function<void()> release)
        : map(std::move(map)), completion(std::move(completion)), release(std::move(release)) {}
    ~Operation() override { Dispose(); }
    const ::MapId& MapId() const override { return map; }
    Task<> Completion() const override { return completion; }
    void Dispose() override { if (auto action = std::exchange(release, {})) action(); }

    ::MapId map;
    Task<> completion;
    std::function<void()> release;
};

MapAssetRepository::MapAssetRepository(std::shared_ptr<IAssetProvider> assets) : assets(std::move(assets)) {
    if (!this->assets) throw ArgumentNullError("assets");
}

Ref<Object> MapAssetRepository::CurrentTemplate() const { return current ? current->handle.Template() : nullptr; }

void MapAssetRepository::ThrowIfDisposed() const { if (isDisposed) throw DisposedError("MapAssetRepository"); }

void MapAssetRepository::ThrowIfSuperseded(const MapId& map, std::int64_t request) const {
    if (request != currentRequest)
        throw CancelledError(fmt::format("Map load for '{}' was superseded by a newer current-map request.", map.Value));
}

std::int64_t MapAssetRepository::SupersedeCurrentRequests() {
    loading = {};
    loadingId = std::nullopt;
    return ++currentRequest;
}

// ---- The current template ----

void MapAssetRepository::RetireCurrentHandle() {
    currentId = std::nullopt;
    if (!current) return;
    CurrentPtr retired = std::exchange(current, nullptr);
    retired->isCurrent = false;
    if (retired->leases == 0) retired->handle.Release();
}

Ref<Object> MapAssetRepository::PromotePrefetched() {
    RetireCurrentHandle();
    current = std::make_shared<Current>(Current{*prefetchedId, std::exchange(prefetched, {})});
    currentId = std::exchange(prefetchedId, std::nullopt);
    return CurrentTemplate();
}

Ref<Object> MapAssetRepository::Owned(const MapId& map) {
    return IsCurrent(map) ? CurrentTemplate() : IsPrefetched(map) ? PromotePrefetched() : nullptr;
}

Ref<Object> MapAssetRepository::Install(const MapId& map, AssetHandle handle, std::int64_t request) {
    try {
        ThrowIfDisposed();
        ThrowIfSuperseded(map, request);
    } catch (...) {
        handle.Release();
        throw;
    }
    if (Ref<Object> owned = Owned(map)) {  // it came by another way meanwhile
        handle.Release();
        return owned;
    }
    RetireCurrentHandle();
    current = std::make_shared<Current>(Current{map, handle});
    currentId = map;
    return CurrentTemplate();
}

Ref<Object> MapAssetRepository::LoadCurrent(const MapId& map) {
    ThrowIfDisposed();
    std::int64_t request = SupersedeCurrentRequests();
    if (Ref<Object> owned = Owned(map)) return owned;
    auto provider = dynamic_cast<ILegacySynchronousAssetProvider*>(assets.get());
    if (!provider)
        throw NotSupportedError("CatalogAssetProvider does not support synchronous loading. "
                                "LoadCurrentAsync 또는 완료된 프리페치를 사용해야 합니다.");
    return Install(map, provider->Load(map.AssetId()), request);
}

Task<Ref<Object>> MapAssetRepository::LoadCurrentAsync(MapId map, CancellationToken token) {
    ThrowIfDisposed();
    token.ThrowIfCancelled();
    if (loading && !loading.IsCompleted() && loadingId == map) return loading;
    std::int64_t request = SupersedeCurrentRequests();
    Task<Ref<Object>> task = LoadCurrentInternal(map, request, token);
    if (!task.IsCompleted() && request == currentRequest) loading = task, loadingId = map;
    return task;
}

Task<Ref<Object>> MapAssetRepository::LoadCurrentInternal(MapId map, std::int64_t request, CancellationToken token) {
    if (Ref<Object> owned = Owned(map)) co_return owned;
    AssetHandle handle = co_await assets->LoadAsync(map.AssetId(), token);
    co_return Install(map, handle, request);
}

void MapAssetRepository::RetireCurrent() {
    SupersedeCurrentRequests();
    if (!isDisposed) RetireCurrentHandle();
}

// ---- Loading ahead ----

void MapAssetRepository::DropPrefetched() {
    prefetchedId = std::nullopt;
    if (AssetHandle dropped = std::exchange(prefetched, {})) dropped.Release();
}

Task<> MapAssetRepository::PrefetchAsync(MapId map, CancellationToken token) {
    ThrowIfDisposed();
    token.ThrowIfCancelled();
    bool isRunning = prefetching && !prefetching.IsCompleted();
    bool isThere = prefetching && !isRunning && !prefetching.IsFaulted() && !prefetching.IsCancelled() &&
                   (IsCurrent(map) || IsPrefetched(map));
    if (prefetchingId == map && (isRunning || isThere)) return prefetching;
    std::int64_t generation = ++prefetchGeneration;
    reservations = 0;
    DropPrefetched();  // there is room for one
    prefetchingId = map;
    return prefetching = Prefetch(map, generation, token);
}

Task<> MapAssetRepository::Prefetch(MapId map, std::int64_t generation, CancellationToken token) {
    if (IsCurrent(map) || IsPrefetched(map)) co_return;
    AssetHandle handle = co_await assets->LoadAsync(map.AssetId(), token);
    bool isOwned = IsCurrent(map) || IsPrefetched(map);
    if (!isDisposed && generation == prefetchGeneration && !isOwned) {
        prefetched = handle;
        prefetchedId = map;
        co_return;
    }
    handle.Release();
    ThrowIfDisposed();
    if (!isOwned) throw CancelledError(fmt::format("Map prefetch for '{}' was superseded.", map.Value));
}

std::shared_ptr<IMapPrefetchOperation> MapAssetRepository::BeginPrefetch(const MapId& map, CancellationToken token) {
    Task<> task = PrefetchAsync(map, token);
    reservations = reservedGeneration == prefetchGeneration ? reservations + 1 : 1;
    reservedGeneration = prefetchGeneration;
    return std::make_shared<Operation>(map, task, [self = weak_from_this(), map, generation = prefetchGeneration] {
        if (auto repository = self.lock()) repository->ReleaseReservation(map, generation);
    });
}

void MapAssetRepository::ReleaseReservation(const MapId& map, std::int64_t generation) {
    if (generation != reservedGeneration || reservations == 0 || --reservations > 0) return;
    if (generation != prefetchGeneration) return;
    ++prefetchGeneration;  // a load that still runs finds itself superseded
    prefetching = {};
    prefetchingId = std::nullopt;
    if (prefetchedId == map) DropPrefetched();
}

void MapAssetRepository::ReleasePrefetched() {
    ++prefetchGeneration;
    prefetching = {};
    prefetchingId = std::nullopt;
    reservations = 0;
    DropPrefetched();
}

// ---- Promotion and leases ----

Ref<Object> MapAssetRepository::TryGetPrepared(const MapId& map) const {
    return IsCurrent(map) ? CurrentTemplate() : IsPrefetched(map) ? prefetched.Template() : nullptr;
}

Ref<Object> MapAssetRepository::TryPromotePrefetched(const MapId& map) {
    if (isDisposed || !TryGetPrepared(map)) return nullptr;
    SupersedeCurrentRequests();
    return Owned(map);
}

MapAssetRepository::Promotion MapAssetRepository::TryPromotePrefetchedWithLease(const MapId& map) {
    if (isDisposed || !TryGetPrepared(map)) return {};
    if (IsCurrent(map)) {
        SupersedeCurrentRequests();
        return {CurrentTemplate(), RetainCurrent(map)};
    }
    SupersedeCurrentRequests();
    CurrentPtr previous = current;
    if (previous) ++previous->leases;  // it may have to come back
    Ref<Object> room = PromotePrefetched();
    CurrentPtr promoted = current;
    ++promoted->leases;
    auto self = shared_from_this();
    return {room, std::make_shared<Lease>(true, [=] { self->ReleaseLease(promoted); }, [=] { self->ReleaseLease(previous); },
                                          [=] { self->AbortPromotion(promoted, previous); })};
}

void MapAssetRepository::ReleaseLease(const CurrentPtr& held) {
    if (held && held->leases > 0 && --held->leases == 0 && !held->isCurrent) held->handle.Release();
}

void MapAssetRepository::AbortPromotion(const CurrentPtr& promoted, const CurrentPtr& previous) {
    if (!isDisposed && current == promoted) {
        RetireCurrentHandle();
        if (previous && previous->handle.Template()) {
            previous->isCurrent = true;
            current = previous;
            currentId = previous->id;
        }
    }
    ReleaseLease(previous);
}

MapLease MapAssetRepository::RetainCurrent(const MapId& map) {
    if (isDisposed || !IsCurrent(map)) return nullptr;
    ++current->leases;
    return std::make_shared<Lease>(false, [self = shared_from_this(), held = current] { self->ReleaseLease(held); });
}

MapLease MapAssetRepository::BeginCurrentRetirement() {
    if (isDisposed || !CurrentTemplate()) return nullptr;
    return std::make_shared<Lease>(true, [] {}, [self = shared_from_this(), retired = current] {
        if (!self->isDisposed && self->current == retired) self->RetireCurrent();
    });
}

void MapAssetRepository::Dispose() {
    SupersedeCurrentRequests();
    ReleasePrefetched();
    if (std::exchange(isDisposed, true)) return;
    RetireCurrentHandle();  // what a lease still holds goes with its last lease
}
