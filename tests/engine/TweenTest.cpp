#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/Allocations.h"
#include "engine/Clock.h"
#include "engine/Component.h"
#include "engine/Engine.h"
#include "engine/Sound.h"
#include "engine/Tween.h"

namespace {

struct Waiter : Component {
    Routine Wait(double seconds, bool real) {
        co_await (real ? RealSeconds(seconds) : Seconds(seconds));
        said += "wait ";
    }
    static inline std::string said;
};
COMPONENT(Waiter);

class TweenTest : public testing::Test {
protected:
    void Pass(double seconds, double step = 0.05) {
        for (double end = Clock::unscaledTime + seconds - 1e-6; Clock::unscaledTime < end;) Engine::Frame(step);
    }
    // What is said of a moment: "x=0.5" and the words of callbacks since the last one.
    std::string Say() {
        return std::exchange(said, "") + fmt::format("x={}", std::round(box.LocalPosition().x * 1000) / 1000);
    }
    Tween::Action Word(std::string word) { return [this, word] { said += word + " "; }; }

    Object& box = Object::Make("Box");
    Object& lid = Object::Make("Lid", &box);
    std::string said;
};

TEST_F(TweenTest, TellsItsCourse) {
    struct Case {
        const char* name;
        std::function<void()> start;
        std::vector<std::string> said;  // after each quarter of a second
    };
    auto slide = [this](float seconds = 0.5f) { return Tween::LocalMoveX(box, 1, seconds).SetEase(Ease::Linear); };
    const Case cases[] = {
        {"plain", [&] { slide().OnStart(Word("starts")).OnComplete(Word("ends")).OnKill(Word("goes")); },
         {"starts x=0.5", "ends goes x=1"}},
        {"quad out when unnamed", [&] { Tween::LocalMoveX(box, 1, 0.5f); }, {"x=0.75", "x=1"}},
        {"a delayed one reads its start when the delay ends", [&] {
            slide().SetDelay(0.25f); Tween::DelayedCall(0.2f, [&] { box.LocalPosition({3, 0}); }); }, {"x=3", "x=2", "x=1"}},
        {"to the present value it lasts its full time", [&] { Tween::LocalMoveX(box, 0, 0.3f).OnComplete(Word("ends")); },
         {"x=0", "ends x=0"}},
        {"a start value holds at once", [&] { slide().From(-1).SetDelay(0.25f); said += Say() + " "; }, {"x=-1 x=-1", "x=0", "x=1"}},
        {"the newest has the last word", [&] { slide(); Tween::LocalMoveX(box, 5, 0.25f); }, {"x=5", "x=1"}},
        {"starting over", [&] { slide(0.4f).SetLoops(2).OnComplete(Word("ends")); }, {"x=0.625", "x=0.25", "x=0.875", "ends x=1"}},
        {"back and forth", [&] { slide(0.4f).SetLoops(2, true).OnComplete(Word("ends")); },
         {"x=0.625", "x=0.75", "x=0.125", "ends x=0"}},
        {"killed, it does not complete", [&] {
            slide().OnComplete(Word("ends")).OnKill(Word("goes")); Tween::DelayedCall(0.25f, [&] { Tweens::Kill(box); }); },
         {"goes x=0.5", "x=0.5"}},
        {"unless asked to", [&] {
            slide().OnComplete(Word("ends")).OnKill(Word("goes")); Tweens::Kill(box, true); said += "| "; }, {"ends goes | x=1"}},
        {"a paused one goes on where it was", [&] {
            slide(); Tween::DelayedCall(0.1f, [&] { Tweens::Pause(box); }); Tween::DelayedCall(0.4f, [&] { Tweens::Resume(box); }); },
         {"x=0.2", "x=0.4", "x=0.9", "x=1"}},
        {"a hidden one goes on", [&] { slide(); box.SetActive(false); }, {"x=0.5", "x=1"}},
        {"unless linked", [&] { slide().LinkTo(lid); lid.SetActive(false); Tween::DelayedCall(0.25f, [&] { lid.SetActive(true); }); },
         {"x=0", "x=0.5", "x=1"}},
        {"unscaled", [&] { Clock::timeScale = 0; slide(); Tween::TimeScale(1, 0).SetDelay(0.25f); }, {"x=0", "x=0.5", "x=1"}},
        {"its callbacks outlive who asked", [&] {
            Object& other = Object::Make("Other"); slide().OnComplete(&other, [&] { said += other.name + " "; }); other.Destroy(); },
         {"x=0.5", "Other x=1"}},
        {"an error ends only its call", [&] {
            slide().OnUpdate([] { throw Error("expected"); }).OnComplete(Word("ends")); }, {"x=0.5", "ends x=1"}},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        test.start();
        for (const std::string& expected : test.said) {
            Pass(0.25);
            EXPECT_EQ(Say(), expected);
        }
        EXPECT_EQ(Tweens::Count(), 0);
        Tweens::KillAll();
        box.LocalPosition({}), box.SetActive(true), said.clear();
    }
}

TEST_F(TweenTest, SequenceTellsItsCourse) {
    auto to = [this](float x) { return Tween::LocalMoveX(box, x, 0.25f).SetEase(Ease::Linear); };
    struct Case {
        const char* name;
        std::function<void(Sequence&)> build;
        std::vector<std::string> said;  // after each quarter of a second
    };
    const Case cases[] = {
        {"one after another", [&](Sequence& s) {
            s.Append(to(1)).AppendCallback(Word("there")).AppendInterval(0.25f).Append(to(3)).OnComplete(Word("ends")); },
         {"there x=1", "x=1", "ends x=3"}},
        {"side by side", [&](Sequence& s) {
            s.Append(Tween::DelayedCall(0.5f, Word("late"))).Join(to(1)).Insert(0.1f, Tween::DelayedCall(0, Word("early"))); },
         {"early x=1", "late x=1"}},
        {"starting over", [&](Sequence& s) { s.Append(to(1)).Append(to(2)).AppendCallback(Word("turn")).SetLoops(2); },
         {"x=1", "turn x=0", "x=1", "turn x=2"}},
        {"back and forth", [&](Sequence& s) { s.Append(to(1)).Append(to(3)).SetLoops(2, true).OnComplete(Word("ends")); },
         {"x=1", "x=3", "x=1", "ends x=0"}},
        {"in one another", [&](Sequence& s) {
            Sequence inner; inner.Append(to(1)).SetLoops(2); s.AppendInterval(0.25f).Append(inner).AppendCallback(Word("after")); },
         {"x=0", "x=0", "after x=1"}},
        {"killed from inside", [&](Sequence& s) {
            s.Append(to(1)).AppendCallback([&] { s.Kill(); }).Append(to(2)).OnKill(Word("goes")); }, {"goes x=1", "x=1"}},
        {"without one of its members", [&](Sequence& s) {
            s.Append(to(1)).AppendCallback(Word("after")); Tweens::Kill(box); }, {"after x=0"}},
    };
    for (const Case& test : cases) {
        SCOPED_TRACE(test.name);
        Sequence sequence;
        test.build(sequence);
        for (const std::string& expected : test.said) {
            Pass(0.25);
            EXPECT_EQ(Say(), expected);
        }
        EXPECT_FALSE(sequence.IsActive());
        EXPECT_FALSE(Tweens::IsTweening(box));
        box.LocalPosition({});
    }
}

// The locks of heroes and monsters hang on this question.
TEST_F(TweenTest, IsTweeningMeansThatExactTarget) {
    auto& sound = box.Add<AudioSource>();
    bool during = true;
    Tween::LocalMoveX(box, 1, 0.2f).SetDelay(0.1f).OnComplete([&] { during = Tweens::IsTweening(box); });
    Tween::DelayedCall(5, [] {}).SetTarget("Torch");
    EXPECT_TRUE(Tweens::IsTweening(box));
    EXPECT_FALSE(Tweens::IsTweening(sound));
    EXPECT_FALSE(Tweens::IsTweening(lid));
    EXPECT_TRUE(Tweens::IsTweening(std::string("Torch")));
    Tweens::Pause(box);
    Pass(1);
    EXPECT_TRUE(Tweens::IsTweening(box)) << "while paused";
    Tweens::Resume(box);
    Pass(0.3);
    EXPECT_FALSE(during);
    EXPECT_EQ(Tweens::Kill("Torch"), 1);
    EXPECT_FALSE(Tweens::IsTweening("Torch"));
}

TEST_F(TweenTest, CallbacksMayKillCreateAndDestroy) {
    std::vector<Ref<Object>> boxes;
    for (int i = 0; i < 20; ++i) boxes.push_back(&Object::Make("Box"));
    for (int i = 0; i < 20; ++i) {
        Tween::LocalMoveX(*boxes[i], 1, 0.1f * static_cast<float>(i % 4)).OnComplete([&, i] {
            Tweens::Kill(boxes[(i + 1) % 20]);
            boxes[(i + 2) % 20]->Destroy();
            if (boxes[i]) Tween::Volume(boxes[i]->Add<AudioSource>(), 0, 0).OnKill(Word("new"));
        }).OnKill([&, i] { if (i == 19) Tweens::KillAll(); });
    }
    Pass(0.5);
    EXPECT_EQ(Tweens::Count(), 0);

    Tween tween = Tween::LocalMoveX(box, 1, 1).OnKill(Word("goes"));
    box.Destroy();
    EXPECT_FALSE(Tweens::IsTweening(box));
    Pass(0.05);
    EXPECT_TRUE(said.ends_with("goes "));
    EXPECT_FALSE(tween.IsActive());
}

TEST_F(TweenTest, EndsWithAWaitOfEqualLengthAndBeforeIt) {
    auto& waiter = box.Add<Waiter>();
    for (bool real : {false, true}) {
        for (double step : {1 / 60.0, 0.05, 0.01, 0.0333}) {
            for (float seconds : {0.1f, 0.2f, 0.3f, 0.35f, 1.f}) {
                Waiter::said.clear();
                Tween::LocalMoveX(box, 1, seconds).From(0.0f).SetEase(Ease::Linear).SetUnscaled(real).OnComplete([] { Waiter::said += "tween "; });
                waiter.Start(waiter.Wait(std::round(seconds * 100) / 100, real));
                while (Waiter::said.empty()) Engine::Frame(step);
                EXPECT_EQ(Waiter::said, "tween wait ") << seconds << " s in steps of " << step;
                EXPECT_EQ(box.LocalPosition().x, 1) << seconds << " s in steps of " << step;
            }
        }
    }
}

TEST_F(TweenTest, ShakesAndJumpsComeToRest) {
    float highest = 0, farthest = 0;
    Tween::Jump(box, {2, 0}, 1.5f, 1, 0.5f).OnUpdate([&] { highest = std::max(highest, box.LocalPosition().y); });
    Pass(0.5, 0.01);
    EXPECT_NEAR(highest, 1.5f, 0.01);
    EXPECT_EQ(box.LocalPosition(), (Vec2{2, 0}));
    Tween::ShakePosition(box, 0.5f, {1, 1}).OnUpdate([&] { farthest = std::max(farthest, Distance(box.LocalPosition(), {2, 0})); });
    Pass(0.5, 0.01);
    EXPECT_GT(farthest, 0.5f);
    EXPECT_LE(farthest, 1.f);
    EXPECT_EQ(box.LocalPosition(), (Vec2{2, 0}));
    for (int i = 0; i < 2; ++i) {  // a second turn to the same end turns as far
        float turned = 0;
        Tween::LocalRotate(box, 720, 0.5f).OnUpdate([&] { turned += 1; EXPECT_LE(box.LocalRotation(), 720); });
        Pass(0.1, 0.1);
        EXPECT_GT(box.LocalRotation(), 200);
        EXPECT_LT(box.LocalRotation(), 300);
        Pass(0.4);
    }
}

#if !__has_feature(address_sanitizer)
TEST_F(TweenTest, AllocatesNothingInTheSteadyState) {
    auto turn = [&] {
        for (int i = 0; i < 100; ++i) Tween::LocalMoveX(box, 1, 0.2f).OnComplete([this] { said.clear(); });
        Pass(0.3);
    };
    turn(), turn();
    const auto before = allocations.count;
    turn();
    EXPECT_EQ(allocations.count, before);
}
#endif

}  // namespace
