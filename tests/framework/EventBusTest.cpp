/*
 * Checks the order and timing of event delivery, and a tracker that counts combat events from the
 * same bus. Handlers append a letter to a string, so one publish reads as a word that shows who
 * was called and when.
 */
#include <gtest/gtest.h>

#include "data/EffectTypes.h"
#include "engine/Error.h"
#include "framework/CombatEvents.h"

TEST(EventBus, HandlersMayComeAndGoWhileAnEventIsPublished) {
    EventBus bus;
    IEventBus& events = bus;
    std::string said;
    Handle c;
    bool throws = false;
    std::function<void()> inFirst;
    // The action is taken out before it runs, so it happens once. Otherwise the nested publish
    // further down would call itself without end.
    events.Subscribe<int>([&](int) { said += 'a'; if (inFirst) std::exchange(inFirst, {})(); });
    events.Subscribe<int>([&](int) { said += 'b'; if (throws) throw Error("expected by the test"); });
    c = events.Subscribe<int>([&](int) { said += 'c'; });
    auto publish = [&] { said.clear(); events.Publish(1); return said; };

    EXPECT_EQ(publish(), "abc");
    inFirst = [&] { events.Subscribe<int>([&](int) { said += 'd'; }); };
    // A handler added during a publish waits for the next one, whereas one disposed during a
    // publish is skipped in that same round.
    EXPECT_EQ(publish(), "abc");
    EXPECT_EQ(publish(), "abcd");
    inFirst = [&] { c->Dispose(); };
    EXPECT_EQ(publish(), "abd");
    c->Dispose();
    inFirst = [&] { events.Publish(2); };
    // The first "a" is the outer call, "abd" is the whole nested publish, and "bd" is the rest of
    // the outer one.
    EXPECT_EQ(publish(), "aabdbd");
    throws = true;
    EXPECT_THROW(publish(), Error);
    // The error reaches the publisher and ends the round, so "d" is missing.
    EXPECT_EQ(said, "ab");
    throws = false;
    inFirst = [&] { events.Clear(); };
    EXPECT_EQ(publish(), "a");
    EXPECT_EQ(publish(), "");
}

TEST(EventBus, TheTrackerCountsProjectiles) {
    using enum CombatProjectileFamily;
    EventBus bus;
    IEventBus& events = bus;
    CombatRuntimeTracker tracker(&bus);
    events.Publish(CombatProjectileSpawned{Enemy, 1, 7, {}});
    events.Publish(CombatProjectileSpawned{Enemy, 1, 7, {}});
    events.Publish(CombatProjectileReturned{Enemy, 1, 7});
    events.Publish(CombatProjectileReturned{Player, 1, 7});
    events.Publish(CombatProjectileSpawned{CombatProjectileFamily{4}, 1, 8, {}});
    events.Publish(DamageNumberDisplayed{3, DamageTarget::enemy, {}});
    EXPECT_EQ(tracker.Snapshot(), (CombatRuntimeSnapshot{0, 2, 2, 1, 1}));
    tracker.Dispose();
    events.Publish(DamageNumberDisplayed{3, DamageTarget::enemy, {}});
    EXPECT_EQ(tracker.Snapshot().DisplayedDamageNumbers, 1);
}
