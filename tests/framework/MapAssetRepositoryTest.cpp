/*
 * Checks which rooms a map repository holds while loads overlap, are cancelled, or are handed over
 * by lease. Loading goes through a provider that waits until the test answers, so answers can
 * arrive in any order. The outcome is read in two ways: the current room's name and the provider's
 * reference counts, which show a leaked or doubly released asset.
 */
#include "framework/MapAssetRepository.h"

#include <gtest/gtest.h>

namespace {

// Answers when the test says so.
struct SlowAssets : ResourcesAssetProvider {
    // The wait comes before Load, so no reference is taken until the answer. A second request for
    // the same id replaces the source, and Answer then reaches only the newer one.
    Task<AssetHandle> LoadAsync(AssetId id, CancellationToken) override {
        co_await (answers[id.Value] = TaskSource<>()).task;
        co_return Load(id);
    }
    void Answer(const MapId& map) {
        // Completing the source is not enough: the continuations have to run before the test looks
        // at the tasks.
        answers[map.AssetId().Value].Complete();
        Tasks::RunContinuations();
    }
    std::unordered_map<std::string, TaskSource<>> answers;
};

class MapAssetRepositoryTest : public testing::Test {
protected:
    std::string Current() const { return maps->CurrentId() && maps->CurrentTemplate() ? maps->CurrentId()->Value : ""; }
    std::string Loaded() const {
        std::string names;
        // A room's initial is repeated once per reference, in this fixed order. "CW" means one
        // reference each to Crossing and Wheel, and "CC" would mean Crossing is held twice.
        for (const MapId& map : {hall, ring, vault})
            names.append(static_cast<std::size_t>(assets->GetReferenceCount(map.AssetId())), map.Value[0]);
        return names;
    }
    void Prefetch(const MapId& map) {
        Task<> task = maps->PrefetchAsync(map);
        assets->Answer(map);
        EXPECT_TRUE(task.IsCompleted() && !task.IsFaulted());
    }

    const MapId hall{"Crossing"}, ring{"Wheel"}, vault{"Vault"};
    std::shared_ptr<SlowAssets> assets = std::make_shared<SlowAssets>();
    std::shared_ptr<MapAssetRepository> maps = std::make_shared<MapAssetRepository>(assets);
};

TEST_F(MapAssetRepositoryTest, ALateAnswerNeverReplacesANewerRoom) {
    // Two requests for the same room share one task. The ring is asked for last but answered
    // first, so the hall's answer comes too late, is cancelled and leaves no reference behind.
    auto slow = maps->LoadCurrentAsync(hall), joined = maps->LoadCurrentAsync(hall),
         quick = maps->LoadCurrentAsync(ring);
    EXPECT_EQ(slow, joined);
    assets->Answer(ring), assets->Answer(hall);
    EXPECT_TRUE(slow.IsCancelled());
    EXPECT_EQ(quick.Result(), maps->CurrentTemplate());
    EXPECT_EQ(Current(), "Wheel");
    EXPECT_EQ(Loaded(), "W");

    slow = maps->LoadCurrentAsync(hall);
    maps->LoadCurrent(vault);  // at once
    assets->Answer(hall);
    EXPECT_TRUE(slow.IsCancelled());
    slow = maps->LoadCurrentAsync(hall);
    maps->RetireCurrent();
    assets->Answer(hall);
    EXPECT_TRUE(slow.IsCancelled());
    EXPECT_EQ(Current() + Loaded(), "");

    slow = maps->LoadCurrentAsync(hall);
    maps->Dispose();
    assets->Answer(hall);
    // Disposing may end the pending load as a fault or as a cancellation. What matters is that it
    // ends and holds nothing.
    EXPECT_TRUE(slow.IsCompleted() && (slow.IsFaulted() || slow.IsCancelled()));
    EXPECT_EQ(Loaded(), "");
    EXPECT_THROW(maps->LoadCurrent(hall), DisposedError);
}

TEST_F(MapAssetRepositoryTest, ARoomAheadStaysWhileSomebodyWantsIt) {
    maps->LoadCurrent(hall);
    auto one = maps->BeginPrefetch(ring), two = maps->BeginPrefetch(ring);
    // Disposing one handle twice gives up one claim only, so the second handle still keeps the
    // ring loaded.
    one->Dispose(), one->Dispose();
    assets->Answer(ring);
    EXPECT_EQ(Loaded(), "CW");
    two->Dispose();
    EXPECT_EQ(Loaded(), "C");

    one = maps->BeginPrefetch(ring);
    one->Dispose();  // while it loads
    assets->Answer(ring);
    EXPECT_TRUE(one->Completion().IsCancelled());
    one = maps->BeginPrefetch(ring);
    two = maps->BeginPrefetch(vault);  // there is room for one
    // The vault takes the single place ahead, so the ring's late answer is dropped. Disposing the
    // ring's old handle afterwards must not touch the vault.
    assets->Answer(vault), assets->Answer(ring);
    one->Dispose();
    EXPECT_EQ(maps->PrefetchedId(), vault);
    EXPECT_EQ(Loaded(), "CV");
    EXPECT_TRUE(maps->TryPromotePrefetched(vault));
    // Promotion has made the vault the current room, so its old prefetch handle no longer has a
    // claim to release.
    two->Dispose();
    EXPECT_EQ(Current(), "Vault") << "it is no longer ahead";
    EXPECT_EQ(Loaded(), "V");
}

// A lease acts once, whatever is called on it afterwards.
TEST_F(MapAssetRepositoryTest, ALeaseDecidesWhichRoomStays) {
    using Act = void (IMapAssetLease::*)();
    constexpr Act commit = &IMapAssetLease::Commit, abort = &IMapAssetLease::Abort, dispose = &IMapAssetLease::Dispose;
    struct Case { std::vector<Act> acts; const char *current, *loaded; };
    // Promotion makes Wheel current at once but keeps Crossing loaded until the lease is settled,
    // hence "CW" with no call. Commit lets Crossing go; Abort and Dispose bring it back. In the
    // last case Dispose settles it, so the later Commit has no effect.
    for (auto& [acts, current, loaded] : {Case{{}, "Wheel", "CW"},
                                          {{commit}, "Wheel", "W"},
                                          {{commit, abort, dispose, commit}, "Wheel", "W"},
                                          {{abort}, "Crossing", "C"},
                                          {{dispose, commit, abort}, "Crossing", "C"}}) {
        maps = std::make_shared<MapAssetRepository>(assets);
        maps->LoadCurrent(hall);
        Prefetch(ring);
        auto [room, lease] = maps->TryPromotePrefetchedWithLease(ring);
        EXPECT_EQ(room, maps->CurrentTemplate());
        for (Act act : acts) ((*lease).*act)();
        EXPECT_EQ(lease->IsPending(), acts.empty());
        EXPECT_EQ(Current(), current);
        EXPECT_EQ(Loaded(), loaded);
        // In the first case the lease is still pending here and has to be settled. The provider is
        // shared by the cases, so a reference left over would spoil the next count.
        lease->Dispose();
        maps->Dispose();
        EXPECT_EQ(Loaded(), "");
    }
}

TEST_F(MapAssetRepositoryTest, ARoomInUseOutlivesItsTurn) {
    Ref<Object> room = maps->LoadCurrent(hall);
    // The retained lease keeps the room's object alive by itself: neither the committed retirement
    // nor the end of the repository may destroy it. Asking to retain a room that is not current
    // gives an empty lease.
    MapLease held = maps->RetainCurrent(hall), leaving = maps->BeginCurrentRetirement();
    EXPECT_FALSE(maps->RetainCurrent(ring));
    leaving->Commit();
    EXPECT_EQ(Current(), "");
    EXPECT_TRUE(room);
    maps->Dispose();
    EXPECT_TRUE(room) << "also after its session";
    held->Dispose();
    EXPECT_EQ(Loaded(), "");
}

}  // namespace
