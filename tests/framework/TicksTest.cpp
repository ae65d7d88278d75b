/*
 * Checks the scheduler that calls frame and low-frequency handlers. Speakers add their name, or
 * "!" for a slow tick, to a shared string that Frame empties first, so a frame reads as the list
 * of calls it made. The clock is driven by hand, which makes the elapsed time exact. The last test
 * leaves the scheduler aside and lets a behaviour drive itself.
 */
#include <gtest/gtest.h>

#include "engine/Clock.h"
#include "engine/Engine.h"
#include "framework/TickBinding.h"

namespace {

std::string said;

struct Speaker : Component, IFrameTickable, ILowFrequencyTickable {
    void Tick(float) override {
        said += ThisObject().name;
        // The action is taken out before it runs, so it happens in one tick only, even if it
        // throws.
        if (act) std::exchange(act, {})();
    }
    void LowFrequencyTick(float elapsed) override { said += "!", lastElapsed = elapsed; }
    std::function<void()> act;
    float lastElapsed = 0;
};
COMPONENT(Speaker);

class Ticks : public testing::Test {
protected:
    Ticks() {
        Clock::DriveByHand();
        said.clear();
    }
    ~Ticks() override {
        for (auto& object : objects) if (object) object->Destroy();
        // The scale is static, so a test that failed in the middle of a pause would otherwise stop
        // time for those after it.
        Clock::timeScale = 1;
    }
    template <class T> T& Make(std::string name) {
        Object& object = Object::Make(std::move(name));
        objects.push_back(&object);
        return object.Add<T>();
    }
    std::string Frame(float seconds = 0.1f) {
        said.clear();
        Engine::Frame(seconds);
        return said;
    }
    std::vector<Ref<Object>> objects;
    TickScheduler& ticks = Make<TickScheduler>("ticks");
    Speaker &a = Make<Speaker>("a"), &b = Make<Speaker>("b"), &c = Make<Speaker>("c");
    // A speaker has both kinds of tick, so the type of the pointer tells Register which one is
    // meant.
    IFrameTickable *fa = &a, *fb = &b, *fc = &c;
};

TEST_F(Ticks, KeepTheOrderInWhichTheyJoined) {
    ticks.Register(fa);
    Handle second = ticks.Register(fb);
    ticks.Register(fc);
    EXPECT_EQ(ticks.Register(fb), second);
    EXPECT_EQ(Frame(), "abc");

    second->Dispose();
    // A disposed entry keeps its place until the next pass, so joining again before that revives
    // it between a and c. After a pass the place is gone, and b joins at the end: "acb".
    EXPECT_EQ(ticks.Register(fb), second) << "before its place was cleared";
    EXPECT_EQ(Frame(), "abc");
    second->Dispose();
    EXPECT_EQ(Frame(), "ac");
    ticks.Register(fb);
    EXPECT_EQ(Frame(), "acb");

    c.Enabled(false);
    EXPECT_EQ(Frame(), "ab");
    a.ThisObject().Destroy();
    EXPECT_EQ(Frame(), "b");
}

TEST_F(Ticks, MayChangeTheListInsideAPass) {
    Handle first = ticks.Register(fa), last = ticks.Register(fc);
    // A handler added during a pass waits for the next one, but a removed one is skipped at once:
    // first "a", then "ab".
    a.act = [&] { ticks.Register(fb); last->Dispose(); };
    EXPECT_EQ(Frame(), "a");
    EXPECT_EQ(Frame(), "ab");
    a.act = [] { throw Error("expected by the test"); };
    EXPECT_EQ(Frame(), "ab") << "an error ends one call only";
    EXPECT_EQ(Frame(), "ab");
    a.act = [&] { ticks.Clear(); };
    EXPECT_EQ(Frame(), "a");
    // The handle outlives its entry, and disposing it after Clear must do no harm.
    first->Dispose();
    EXPECT_EQ(Frame(), "");
}

TEST_F(Ticks, LowFrequencyFollowsRealTimeAndRestsInAPause) {
    ILowFrequencyTickable* slow = &a;
    EXPECT_THROW(ticks.Register(slow, 0, 0), OutOfRangeError);
    ticks.Register(slow, 0.5f, 0.5f);
    Frame(0.01f);  // its first frame
    // The first frame and these four make 0.41, short of 0.5. The fifth makes 0.51, which is the
    // elapsed time that is passed on.
    for (int i = 0; i < 4; ++i) EXPECT_EQ(Frame(), "") << i;
    EXPECT_EQ(Frame(), "!");
    EXPECT_NEAR(a.lastElapsed, 0.51f, 1e-4f);

    // Two frames use up 0.2 of the interval. The 50 paused frames count for nothing, so three more
    // are needed to reach 0.5.
    Frame(), Frame();
    Clock::timeScale = 0;
    for (int i = 0; i < 50; ++i) EXPECT_EQ(Frame(), "");
    Clock::timeScale = 1;
    EXPECT_EQ(Frame(), "");
    EXPECT_EQ(Frame(), "");
    EXPECT_EQ(Frame(), "!") << "what was left before the pause is left after it";
    EXPECT_EQ(Frame(3), "!") << "one call, not six";
    EXPECT_EQ(Frame(), "");

    // Together with the frame before, 0.4 has passed, so the tick falls due in the frame in which
    // the speaker is off. It is dropped and not made up for when the speaker is on again.
    Frame(), Frame(), Frame();
    a.Enabled(false);
    EXPECT_EQ(Frame(), "");
    a.Enabled(true);
    EXPECT_EQ(Frame(), "") << "considered again an interval later";
}

TEST_F(Ticks, WithoutASessionABehaviourDrivesItself) {
    Handle tick = TickBinding::EachFrame(a);
    EXPECT_EQ(Frame(), "a");
    EXPECT_EQ(Frame(), "a");
    DisposeAndForget(tick);
    EXPECT_EQ(Frame(), "");
}

}  // namespace
