#pragma once

#include "dungeon/Map.h"
#include "framework/MapAssetRepository.h"

class GridManager;
class GameManager;
class TransitionManager;

// A room's template on its way, for as long as this is kept.
class MapAssetPreparation : public IDisposable {
public:
    explicit MapAssetPreparation(Task<bool> completion, std::shared_ptr<IMapPrefetchOperation> operation = nullptr);
    static std::shared_ptr<MapAssetPreparation> Completed(bool result);
    ~MapAssetPreparation() override { Dispose(); }
    void Dispose() override;

    const Task<bool> Completion;  // true: it is ready, and of the right kind

private:
    std::shared_ptr<IMapPrefetchOperation> operation;
};

// The prepared template between the decision to change rooms and the making of the room. Used once, or undone.
class PreparedMapAssetReservation : public IDisposable {
public:
    PreparedMapAssetReservation(int mapIndex, Ref<Map> room, MapLease lease);
    ~PreparedMapAssetReservation() override { Dispose(); }
    bool TryConsume(int mapIndex, Ref<Map>& room, MapLease& lease);
    void Dispose() override;

    const int MapIndex;

private:
    Ref<Map> room;
    MapLease lease;
    bool isConsumed = false;
};

// On a room that was made from a template: keeps that template for as long as the room stands.
class MapAssetLease : public Component {
public:
    void OnDestroyed() override;
    void Initialize(MapLease newLease);
    bool IsPending() const { return lease && lease->IsPending(); }
    void Commit();
    bool AbortPending();

private:
    MapLease lease;
};

// Room templates by name, from the current game session. Failures are logged and reported as false or none.
class MapAssetBinding {
public:
    static std::shared_ptr<MapAssetRepository> Repository();  // none between sessions
    static Ref<Object> TryPromotePrefetched(const std::string& mapName);
    static MapAssetRepository::Promotion TryPromotePreparedExact(const std::string& mapName);
    static Ref<Object> TryLoadCurrent(const std::string& mapName);
    static MapLease RetainCurrentTemplate(Ref<Object> room);
    static std::shared_ptr<MapAssetPreparation> BeginPrepare(const std::string& mapName) { return BeginPrepare(mapName, nullptr, ""); }
    template <class T>  // the room must be of this kind
    static std::shared_ptr<MapAssetPreparation> BeginPrepare(const std::string& mapName) {
        return BeginPrepare(mapName, [](Object& room) { return bool(room.Find<T>()); }, ComponentClass::of<T>->name);
    }

    using KindTest = bool (*)(Object& room);
    static std::shared_ptr<MapAssetPreparation> BeginPrepare(const std::string& mapName, KindTest isOfKind, const char* kind);
};

// Makes the next room, still hidden, and decides its fate: commit it once the grid has switched to it, or abort it.
class MapTransitionService {
public:
    static std::shared_ptr<PreparedMapAssetReservation> TryAcquirePrepared(Ref<GridManager> grid, int mapIndex);
    template <class T>
    static Ref<T> Instantiate(Ref<GridManager> grid, int mapIndex, std::shared_ptr<PreparedMapAssetReservation> prepared = nullptr) {
        Ref<Object> room = Instantiate(grid, mapIndex, prepared, [](Object& room) { return bool(room.Find<T>()); }, ComponentClass::of<T>->name);
        return room ? room->Find<T>() : nullptr;
    }
    static bool CommitMapInstance(Ref<Map> map);
    static bool AbortPendingMapInstance(Ref<Map> map);
    static void RecoverCurrentMapView(int mapIndex, Ref<TransitionManager> transitions, Ref<GameManager> game);

private:
    static Ref<Object> Instantiate(Ref<GridManager> grid, int mapIndex, const std::shared_ptr<PreparedMapAssetReservation>& prepared,
                                   bool (*isOfKind)(Object&), const char* kind);
};
