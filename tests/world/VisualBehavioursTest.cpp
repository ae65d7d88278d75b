#include "world/VisualBehaviours.h"

#include <gtest/gtest.h>

#include "engine/Clock.h"
#include "engine/Engine.h"
#include "world/ObjectPoolManager.h"

namespace {

void Pass(double seconds) {
    for (double end = Clock::time + seconds - 1e-6; Clock::time < end;) Engine::Frame(0.05);
}

TEST(VisualBehaviours, WhoStandsLowerIsDrawnLater) {
    Object& pot = Object::Make("Pot");
    auto& picture = pot.Add<SpriteRenderer>();
    auto& sort = pot.Add<SpriteLayerSort>();
    struct Case { float y; int offset, order; };
    for (auto [y, offset, order] : {Case{3.7f, 0, 970}, {-0.5f, 0, 1000}, {2, 10, 990}}) {
        pot.Position({0, y});
        sort.offset = offset;
        sort.RefreshSortingOrder();
        EXPECT_EQ(picture.sortingOrder, order) << "at " << y;
    }
    pot.SetActive(false);
    sort.isUpdate = true;
    pot.SetActive(true);
    pot.Position({0, 5});
    Pass(0.1);
    EXPECT_EQ(picture.sortingOrder, 960);
}

TEST(VisualBehaviours, RingsTurnAgainstEachOther) {
    Object& spiral = Object::Make("Spiral");
    spiral.SetActive(false);
    auto& rotate = spiral.Add<AbyssSpiralRotate>();
    rotate.ringA = &Object::Make("A", &spiral), rotate.ringB = &Object::Make("B", &spiral);
    spiral.SetActive(true);
    Pass(1);
    EXPECT_NEAR(rotate.ringA->LocalRotation(), 30, 2);
    EXPECT_EQ(rotate.ringA->LocalRotation(), -rotate.ringB->LocalRotation());
}

TEST(VisualBehaviours, DriftEachTimeFromTheirPlace) {
    Object& eye = Object::Make("Eye");
    auto& drift = eye.Add<Drift>();
    drift.way = {0, 3}, drift.growth = 2, drift.seconds = 1;
    for (int times : {1, 2, 3}) {
        eye.SetActive(false);
        eye.SetActive(true);
        Pass(times);
        EXPECT_EQ(eye.LocalPosition(), (Vec2{0, 3}));
        EXPECT_EQ(eye.LocalScale(), (Vec2{2, 2}));
    }
}

// What is from no pool goes for good, and each at its own end.
TEST(VisualBehaviours, EffectsEndThemselves) {
    Object::Make("Pools").Add<ObjectPoolManager>();
    Object& sprite = Object::Make("Slash");
    sprite.Add<SpriteRenderer>();
    sprite.Add<Animator>().SetController("Effect");
    sprite.Add<SpriteParticle>();
    Object& burst = Object::Make("Burst");
    Object::Make("Flash", &burst).Add<ParticleSystem>().seconds = 0.1f;
    auto& particles = Object::Make("Sparks", &burst).Add<ParticleSystem>();
    particles.seconds = 0.8f;
    burst.Add<ParticleSystemAutoDestroy>();
    Ref<Object> slash = &sprite, sparks = &burst;
    Pass(0.4);
    EXPECT_TRUE(slash && sparks);
    Pass(0.2);
    EXPECT_TRUE(!slash && sparks);
    Pass(1);
    EXPECT_FALSE(sparks);
}

}  // namespace
