#include "dungeon/MapTransition.h"

#include <fmt/format.h>

#include "dungeon/GridManager.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"
#include "framework/Logger.h"
#include "framework/PelkorBootstrap.h"

COMPONENT(MapAssetLease);

constexpr const char* bindingContext = "MapAssetBinding";
constexpr const char* transitionContext = "MapTransitionService";

// ---- What is kept while a room changes ----

MapAssetPreparation::MapAssetPreparation(Task<bool> completion, std::shared_ptr<IMapPrefetchOperation> operation)
    : Completion(std::move(completion)), operation(std::move(operation)) {
    if (!Completion) throw ArgumentNullError("completion");
}

std::shared_ptr<MapAssetPreparation> MapAssetPreparation::Completed(bool result) {
    TaskSource<bool> done;
    done.Complete(result);
    return std::make_shared<MapAssetPreparation>(done.task);
}

void MapAssetPreparation::Dispose() {
    if (auto ended = std::exchange(operation, nullptr)) ended->Dispose();
}

PreparedMapAssetReservation::PreparedMapAssetReservation(int mapIndex, Ref<Map> room, MapLease lease)
    : MapIndex(mapIndex), room(room), lease(std::move(lease)) {}

bool PreparedMapAssetReservation::TryConsume(int mapIndex, Ref<Map>& consumedRoom, MapLease& consumedLease) {
    if (isConsumed || mapIndex != MapIndex || !room) return false;
    isConsumed = true;
    consumedRoom = std::exchange(room, nullptr);
    consumedLease = std::exchange(lease, nullptr);
    return true;
}

void PreparedMapAssetReservation::Dispose() {
    room = nullptr;
    auto unused = std::exchange(lease, nullptr);
    if (!std::exchange(isConsumed, true) && unused) unused->Abort();
}

void MapAssetLease::OnDestroyed() { Initialize(nullptr); }
void MapAssetLease::Initialize(MapLease newLease) {
    if (auto released = std::exchange(lease, std::move(newLease))) released->Dispose();  // a pending one is aborted
}
void MapAssetLease::Commit() { if (lease) lease->Commit(); }
bool MapAssetLease::AbortPending() {
    if (!IsPending()) return false;
    std::exchange(lease, nullptr)->Abort();
    return true;
}

// ---- Templates by name ----

std::shared_ptr<MapAssetRepository> MapAssetBinding::Repository() {
    auto bootstrap = PelkorBootstrap::CompatibilityCurrent();
    return bootstrap && bootstrap->SessionContext() ? bootstrap->SessionContext()->Maps : nullptr;
}

static std::shared_ptr<MapAssetRepository> RepositoryFor(const std::string& mapName) {
    return mapName.find_first_not_of(' ') == mapName.npos ? nullptr : MapAssetBinding::Repository();
}

Ref<Object> MapAssetBinding::TryPromotePrefetched(const std::string& mapName) {
    auto repository = RepositoryFor(mapName);
    return repository ? repository->TryPromotePrefetched(MapId(mapName)) : nullptr;
}

MapAssetRepository::Promotion MapAssetBinding::TryPromotePreparedExact(const std::string& mapName) {
    auto repository = RepositoryFor(mapName);
    if (!repository) return {};
    auto promotion = repository->TryPromotePrefetchedWithLease(MapId(mapName));
    if (promotion.room && promotion.lease) return promotion;
    if (promotion.lease) promotion.lease->Abort();
    return {};
}

Ref<Object> MapAssetBinding::TryLoadCurrent(const std::string& mapName) {
    auto repository = RepositoryFor(mapName);
    if (!repository) return nullptr;
    try {
        return repository->LoadCurrent(MapId(mapName));
    } catch (const std::exception& error) {
        Logger::Warning(fmt::format("Map load failed for '{}': {}", mapName, error.what()), bindingContext);
        return nullptr;
    }
}

MapLease MapAssetBinding::RetainCurrentTemplate(Ref<Object> room) {
    auto repository = Repository();
    if (!room || !repository) return nullptr;
    if (!repository->CurrentId() || repository->CurrentTemplate() != room) return repository->BeginCurrentRetirement();
    return repository->RetainCurrent(*repository->CurrentId());
}

static Task<bool> CompletePreparation(std::shared_ptr<MapAssetRepository> repository, std::shared_ptr<IMapPrefetchOperation> operation,
                                      bool (*isOfKind)(Object&), std::string kind) {
    const MapId map = operation->MapId();
    try {
        co_await operation->Completion();
    } catch (const DisposedError&) {
        co_return false;
    } catch (const CancelledError&) {
        co_return false;
    } catch (const std::exception& error) {
        Logger::Warning(fmt::format("Map preparation failed for '{}': {}", map.Value, error.what()), bindingContext);
        co_return false;
    }
    Ref<Object> room = repository->TryGetPrepared(map);
    if (!room) co_return false;
    if (!isOfKind || isOfKind(*room)) co_return true;
    Logger::Error(fmt::format("맵 '{}'에 필요한 {} 컴포넌트가 없습니다.", map.Value, kind), bindingContext);
    co_return false;
}

std::shared_ptr<MapAssetPreparation> MapAssetBinding::BeginPrepare(const std::string& mapName, KindTest isOfKind, const char* kind) {
    auto repository = RepositoryFor(mapName);
    if (!repository) return MapAssetPreparation::Completed(false);
    try {
        auto operation = repository->BeginPrefetch(MapId(mapName));
        return std::make_shared<MapAssetPreparation>(CompletePreparation(repository, operation, isOfKind, kind), operation);
    } catch (const std::exception& error) {
        Logger::Warning(fmt::format("Map preparation could not start for '{}': {}", mapName, error.what()), bindingContext);
        return MapAssetPreparation::Completed(false);
    }
}

// ---- Rooms from templates ----

std::shared_ptr<PreparedMapAssetReservation> MapTransitionService::TryAcquirePrepared(Ref<GridManager> grid, int mapIndex) {
    if (!grid) return nullptr;
    MapLease lease;
    bool isPromoted = grid->PromotePreparedMapAsset(mapIndex, lease);
    Ref<Map> room;
    try {
        if (isPromoted) room = grid->GetMap(mapIndex);
    } catch (const std::exception& error) {
        Logger::Error(fmt::format("Cannot reserve map index {}: {}", mapIndex, error.what()), transitionContext);
    }
    if (!room) {
        if (lease) lease->Abort();
        return nullptr;
    }
    if (!lease) lease = MapAssetBinding::RetainCurrentTemplate(&room->ThisObject());
    return std::make_shared<PreparedMapAssetReservation>(mapIndex, room, lease);
}

Ref<Object> MapTransitionService::Instantiate(Ref<GridManager> grid, int mapIndex,
                                              const std::shared_ptr<PreparedMapAssetReservation>& prepared,
                                              bool (*isOfKind)(Object&), const char* kind) {
    Ref<Map> room;
    MapLease lease;
    Ref<Object> instance;
    auto fail = [&](const std::string& problem) -> Ref<Object> {
        Logger::Error(problem, transitionContext);
        if (lease) lease->Abort();
        if (instance) instance->Destroy();
        return nullptr;
    };
    if (!grid) return fail(fmt::format("Cannot instantiate map index {}: GridManager is missing.", mapIndex));
    if (prepared) {
        if (!prepared->TryConsume(mapIndex, room, lease))
            return fail(fmt::format("Cannot instantiate map index {}: the prepared map reservation is invalid or was already consumed.", mapIndex));
    } else {
        try {
            if (!grid->PromotePreparedMapAsset(mapIndex, lease))
                return fail(fmt::format("Cannot resolve map index {}: the map was not prepared.", mapIndex));
            room = grid->GetMap(mapIndex);
        } catch (const std::exception& error) {
            return fail(fmt::format("Cannot resolve map index {}: {}", mapIndex, error.what()));
        }
    }
    if (!room) return fail(fmt::format("Cannot instantiate map index {}: the map asset was not loaded.", mapIndex));
    if (!lease) lease = MapAssetBinding::RetainCurrentTemplate(&room->ThisObject());
    try {
        instance = grid->InstantiateInactiveMap(room->ThisObject());
        if (!instance || !isOfKind(*instance))
            return fail(fmt::format("Map index {} does not contain the expected {} component.", mapIndex, kind));
        if (lease) instance->Add<MapAssetLease>().Initialize(lease);
        return instance;
    } catch (const std::exception& error) {
        return fail(fmt::format("Cannot instantiate map index {}: {}", mapIndex, error.what()));
    }
}

static Ref<MapAssetLease> LeaseOf(const Ref<Map>& map) { return map ? map->Beside<MapAssetLease>() : nullptr; }

bool MapTransitionService::CommitMapInstance(Ref<Map> map) {
    auto lease = LeaseOf(map);
    if (lease) lease->Commit();
    return bool(lease);
}

bool MapTransitionService::AbortPendingMapInstance(Ref<Map> map) {
    auto lease = LeaseOf(map);
    return lease && lease->AbortPending();
}

void MapTransitionService::RecoverCurrentMapView(int mapIndex, Ref<TransitionManager> transitions, Ref<GameManager> game) {
    Logger::Error(fmt::format("Map transition to index {} was aborted. Restoring the current view.", mapIndex), transitionContext);
    if (transitions) transitions->FloorTransitionIn();
    else if (game) game->FloorStart(true);
}
