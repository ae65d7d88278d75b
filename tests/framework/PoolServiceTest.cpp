/*
 * Checks how a pool rents out copies of a template, takes them back and empties itself. Each test
 * has its own pool service and a template carrying a component that records its rent and return
 * calls. Policies decide how many copies are made and kept, and statistics show the result. Some
 * returns are settled only in later frames, so those tests have to run the engine before asking
 * for the status.
 */
#include <gtest/gtest.h>

#include "engine/Engine.h"
#include "framework/PoolService.h"

namespace {

std::string said;

struct Pooled : Component, IPooledObject {
    void OnRent() override { said += "rent "; }
    void OnReturn() override { said += "return "; }
};
COMPONENT(Pooled);

// Wants another one in its place when it goes.
struct Hydra : Component, IPooledObject {
    void OnRent() override {}
    // The count is lowered before the spawn, so the chain ends: from 3, three returns each ask for
    // another copy and the fourth does not.
    void OnReturn() override { if (heads-- > 0) pools->Spawn(original, {}); }
    static inline int heads = 0;
    static inline PoolService* pools = nullptr;
    static inline Object* original = nullptr;
};
COMPONENT(Hydra);

class Pool : public testing::Test {
protected:
    Pool() {
        // The component goes on the template, so that the copies made from it carry it too.
        slime.Add<Pooled>();
        said.clear();
    }
    ~Pool() override {
        for (Ref<Object> object : {Ref(&pools.ThisObject()), Ref(&slime)}) if (object) object->Destroy();
        Engine::Frame(0.1);
    }
    // Needs at least one pool, since front on an empty list is undefined. It is meant for tests
    // with the single slime template.
    PoolStatistics Statistics() { return pools.GetStatistics().front(); }
    PoolPolicy Policy(int initial, int most, int expansion, bool mayGrow = true) {
        PoolPolicy policy;
        policy.InitialCapacity = initial, policy.MaximumRetained = most;
        policy.ExpansionSize = expansion, policy.AllowExpansion = mayGrow;
        return policy;
    }
    PoolService& pools = Object::Make("pools").Add<PoolService>();
    Object& slime = Object::Make("Slime");
};

TEST_F(Pool, GrowsAndKeepsAsItsPolicySays) {
    // An expansion of 4 is cut down to what may be used: one copy rented and two idle ones, so 3
    // are created. When the rented one comes back, the two places are taken and it is destroyed.
    pools.Configure(slime, Policy(0, 2, 4));
    Ref<Object> first = pools.Spawn(&slime, {1, 2});
    EXPECT_EQ(first->name, "Slime");
    EXPECT_EQ(first->Position(), (Vec2{1, 2}));
    EXPECT_EQ(Statistics().Created, 3);
    EXPECT_EQ(Statistics().Inactive, 2);
    EXPECT_EQ(pools.TryDespawnWithStatus(first), PoolReturnStatus::Completed);
    EXPECT_EQ(said, "rent return ");
    EXPECT_FALSE(first) << "two idle ones are enough";

    pools.Configure(slime, Policy(0, 0, 1, false));
    Ref<Object> only = pools.Spawn(&slime, {});
    EXPECT_TRUE(only) << "the first is made in any case";
    EXPECT_FALSE(pools.Spawn(&slime, {}));
    // Five copies are wanted at the start, but only three may be kept.
    pools.Configure(slime, Policy(5, 3, 1));
    EXPECT_EQ(Statistics().Inactive, 3);
}

TEST_F(Pool, TakesACopyBackOnce) {
    Ref<Object> copy = pools.Spawn(&slime, {});
    EXPECT_TRUE(pools.TryDespawn(copy));
    EXPECT_FALSE(pools.TryDespawn(copy));
    EXPECT_EQ(pools.GetReturnStatus(copy), PoolReturnStatus::Completed);
    // One idle copy and not two: the refused second return did not put it on the shelf again,
    // where it could have been rented twice.
    EXPECT_EQ(Statistics().Inactive, 1);
    EXPECT_EQ(pools.TryDespawnWithStatus(&slime), PoolReturnStatus::Rejected);

    // A copy that somebody has already switched off cannot be returned at once and stays pending.
    // If it is still off in later frames the return is completed; if it was shown again the return
    // is rejected. The true case comes last, so the copy is still rented when it is destroyed
    // below.
    for (bool isShownAgain : {false, true}) {
        copy = pools.Spawn(&slime, {});
        copy->SetActive(false);
        EXPECT_EQ(pools.TryDespawnWithStatus(copy), PoolReturnStatus::Pending);
        EXPECT_EQ(pools.TryDespawnWithStatus(copy), PoolReturnStatus::Pending);
        if (isShownAgain) copy->SetActive(true);
        Engine::Frame(0.1), Engine::Frame(0.1);
        EXPECT_EQ(pools.GetReturnStatus(copy), isShownAgain ? PoolReturnStatus::Rejected : PoolReturnStatus::Completed);
    }
    copy->Destroy();
    EXPECT_FALSE(pools.Owns(copy));
    EXPECT_EQ(Statistics().Active, 0);
}

TEST_F(Pool, ATrimmedPoolServesAgain) {
    Ref<Object> copy = pools.Spawn(&slime, {});
    // With true, even the copy in use is destroyed and the pool's entry goes with it. The next
    // spawn builds the pool anew.
    pools.Trim(true);
    EXPECT_FALSE(copy);
    EXPECT_TRUE(pools.GetStatistics().empty());
    EXPECT_TRUE(pools.Spawn(&slime, {}));
    slime.Destroy();
    // With false, a pool that has a copy in use stays, and it still knows the template's name
    // although the template is gone.
    pools.Trim(false);
    EXPECT_EQ(Statistics().TemplateName, "Slime") << "while a copy is in use";
}

TEST_F(Pool, NothingRentedWhileItIsEmptiedStays) {
    slime.Add<Hydra>();
    Hydra::heads = 3, Hydra::pools = &pools, Hydra::original = &slime;
    pools.Spawn(&slime, {});
    // Emptying triggers returns, and these rent new copies from the pool that is being emptied. It
    // has to go on until nothing is left, not just walk the copies it had at the start.
    pools.Trim(true);
    EXPECT_LT(Hydra::heads, 1);
    EXPECT_TRUE(pools.GetStatistics().empty());
    EXPECT_EQ(Objects::All<Hydra>().size(), 1u) << "that of the template";
}

}  // namespace
