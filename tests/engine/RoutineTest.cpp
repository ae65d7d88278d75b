#include <gtest/gtest.h>

#include "engine/Clock.h"
#include "engine/Component.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "engine/Task.h"

namespace {

// Writes a word and the frame in which it was said: "a0 b2".
std::string said;
std::int64_t first = 0;
void Say(const std::string& word) { said += (said.empty() ? "" : " ") + word + std::to_string(Clock::frame - first); }

struct Speaker : Component {
    Routine After(WaitFor wait, std::string word) { co_await wait, Say(word); }
    Routine Kept(std::string word) { co_await kept, Say(word); }
    Routine Frames(int count, std::string word) {
        for (int i = 0; i < count; ++i) co_await NextFrame, Say(word);
    }
    Routine Steps() {
        for (;;) co_await FixedStep, Say("step");
    }
    Routine Hear(RoutineHandle other, std::string word) { co_await other, Say(word); }
    Routine Ask(Task<int> answer) { Say("answer" + std::to_string(co_await answer) + "@"); }
    Routine Hide() {
        co_await Leave();
        Say("on");
        co_await NextFrame;
        Say("never");
    }
    Routine Leave() {
        ThisObject().SetActive(false);
        co_return;
    }
    Routine Two() {
        struct Guard { ~Guard() { Say("guard"); } } guard;
        co_await Part();
        Say("two");
    }
    Routine Part() {
        struct Guard { ~Guard() { Say("inner"); } } guard;
        co_await Seconds(1);
        Say("one");
    }
    Routine Fail() {
        co_await NextFrame;
        throw Error("expected by the test");
    }
    Routine Many(int count) {
        for (int i = 0; i < count; ++i) co_await Nothing();
        Say("many");
    }
    Routine Nothing() { co_return; }

    bool isOpen = false;
    WaitFor kept = Until([this] { return isOpen; });
};
COMPONENT(Speaker);

TEST(Routines, GoOnInTheFrameAndOrderInWhichTheyBecomeDue) {
    constexpr double frame = 0.1;
    struct Case {
        const char* name;
        std::function<void(Speaker& a, Speaker& b)> act;
        const char* said;
    } cases[] = {
        {"every wait lasts until the next frame", [](auto& a, auto&) {
             a.Start(a.After(NextFrame, "a")), a.Start(a.After(Seconds(0), "b")), a.Start(a.After(RealSeconds(0), "c"));
             a.Start(a.After(Until([] { return true; }), "d")), a.Start(a.Hear({}, "e")); Say("now"); }, "now0 a1 b1 c1 d1 e1"},
        {"sooner due, sooner on", [](auto& a, auto&) {
             a.Start(a.After(Seconds(0.19), "late")), a.Start(a.After(Seconds(0.11), "early")), a.Start(a.Frames(2, "each")); },
         "each1 each2 early2 late2"},
        {"a condition is asked in its turn", [](auto& a, auto& b) {
             a.Start(a.After(Seconds(0.1), "a")), b.Start(b.After(Until([] { return said.find('a') != said.npos; }), "b")); }, "a1 b2"},
        {"one wait serves many", [](auto& a, auto&) { a.Start(a.Kept("x")), a.Start(a.Kept("y")), a.isOpen = true; }, "x1 y1"},
        {"a wait that is gone before its time", [](auto& a, auto& b) {
             auto wait = std::make_unique<WaitFor>(Seconds(0.2));
             a.Start(a.After(*wait, "a")); (void)b; }, "a2"},
        {"whoever waits goes on in the frame of the end", [](auto& a, auto& b) { b.Start(b.Hear(a.Start(a.Frames(2, "a")), "b")); }, "a1 a2 b2"},
        {"also after a failure", [](auto& a, auto& b) { b.Start(b.Hear(a.Start(a.Fail()), "b")); }, "b1"},
        {"also when it was stopped", [](auto& a, auto& b) {
             b.Start(b.Hear(a.Start(a.Frames(9, "a")), "b")), b.Start(b.After(Seconds(0.2), "stop"));
             b.Start(b.After(Until([&a] { if (said.ends_with("stop2")) a.Stop(NAME_OF(Speaker, Frames)); return false; }), "")); },
         "a1 a2 stop2 b3"},
        {"made here, started there: that one's life decides", [](auto& a, auto& b) {
             b.Start(a.Frames(2, "b")), a.Start(b.Frames(2, "a")), a.ThisObject().Destroy(); }, "b1 b2"},
        {"its own switch does not end them", [](auto& a, auto&) { a.Start(a.Frames(1, "a")), a.Enabled(false); }, "a1"},
        {"hidden in a part, it runs on to the next wait", [](auto& a, auto&) { a.Start(a.Hide()); }, "on0"},
        {"a part ends with its whole, inside first", [](auto& a, auto&) { a.Start(a.Two()), a.StopRoutines(); }, "inner0 guard0"},
        {"parts that don't wait cost no frame", [](auto& a, auto&) { a.Start(a.Many(5000)); }, "many0"},
        {"a task's answer", [](auto& a, auto&) {
             TaskSource<int> answer;
             a.Start(a.Ask(answer.task)), answer.Complete(7); }, "answer7@1"},
    };
    for (const Case& test : cases) {
        Ref<Object> a = &Object::Make("a"), b = &Object::Make("b");
        auto &speaker = a->Add<Speaker>(), &other = b->Add<Speaker>();
        said.clear(), first = Clock::frame;
        test.act(speaker, other);
        for (int i = 0; i < 5; ++i) Engine::Frame(frame);
        EXPECT_EQ(said, test.said) << test.name;
        for (auto& object : {a, b}) if (object) object->Destroy();
        Engine::Frame(frame);
    }
}

TEST(Routines, StepsComeWithTheFixedStepAlsoSeveralInOneFrame) {
    Speaker& speaker = Object::Make("a").Add<Speaker>();
    said.clear(), first = Clock::frame;
    speaker.Start(speaker.Steps()), speaker.Start(speaker.After(EndOfFrame, "end"));
    Engine::Frame(0.05);
    Clock::timeScale = 0;
    Engine::Frame(0.05);
    EXPECT_EQ(said, "step1 step1 end1");
}

TEST(Routines, TellWhereAnErrorCameFrom) {
    Speaker& speaker = Object::Make("Hero").Add<Speaker>();
    Log::exceptions.clear();
    speaker.Start(speaker.Fail());
    Engine::Frame(0.02);
    EXPECT_EQ(Log::exceptions, std::vector<std::string>{"Hero, Speaker::Fail: expected by the test"});
    Log::exceptions.clear();
}

}  // namespace
