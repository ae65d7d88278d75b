#include "ui/TextController.h"

#include <gtest/gtest.h>

#include "SleepingManagers.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Input.h"

namespace {

class TextControllerTest : public testing::Test {
    SleepingManagers others;

protected:
    TextControllerTest() { Clock::DriveByHand(); }
    ~TextControllerTest() override { Clock::DriveByHand(false); }
    static Text& Label(const char* name) { return Object::Make(name).Add<Text>(); }

    RoutineHandle Type(Text& label, std::vector<std::string> lines, bool skip = true, bool autoEnd = true) {
        return speaker.Start(controller.TextControl(&label, std::move(lines), skip, autoEnd));
    }
    double SecondsUntil(const std::function<bool()>& condition) {
        const double start = Clock::unscaledTime;
        while (!condition() && Clock::unscaledTime < start + 10) Engine::Frame(0.01);
        return Clock::unscaledTime - start;
    }

    TextController& controller = Object::Make("Texts").Add<TextController>();
    Component& speaker = Label("Speaker");
};

TEST_F(TextControllerTest, TakesTimeForEveryLetterAndTag) {
    struct Case { std::vector<std::string> lines; bool skips, autoEnd, isHeld; double seconds; };
    const std::string red = "Hi <#e1534a>red</color>!", korean = "검사가 왔다";  // 7 letters and 2 tags; 6 letters
    for (auto& [lines, skips, autoEnd, isHeld, seconds] : {Case{{red}, true, true, false, 0.45},
                                                           {{korean}, true, true, false, 0.3},
                                                           {{red, korean}, true, true, false, 0.75},
                                                           {{red, korean}, true, true, true, 0},
                                                           {{red}, false, true, true, 0.45},
                                                           {{}, true, true, false, 0},
                                                           {{""}, true, true, false, 0},
                                                           {{red}, true, false, false, 10}}) {
        Text& label = Label("Chat");
        if (isHeld) Input::Key("Space", true);
        Engine::Frame(0.01);
        RoutineHandle typing = Type(label, lines, skips, autoEnd);
        EXPECT_EQ(label.Get(), lines.empty() ? "" : lines[0]) << "an empty box would be seen";
        // A little longer: until the finger can't touch the next text any more.
        EXPECT_NEAR(SecondsUntil([&] { return !typing.IsRunning(); }), seconds, 0.2)
            << testing::PrintToString(lines) << seconds;
        EXPECT_EQ(label.Get(), lines.empty() ? "" : lines.back());
        Input::Key("Space", false);
        typing.Stop();
        EXPECT_FALSE(controller.isTextControl);
    }
}

// Whoever speaks may be gone before he has finished. The next one must not wait for him.
TEST_F(TextControllerTest, OneSpeaksAfterTheOtherHoweverItEnds) {
    const std::vector<std::string> line{"<#42cafd>Stay</color> where you are."};
    Text& first = Label("First"), &second = Label("Second Shadow");
    RoutineHandle one = Type(first, line), two = Type(second, line);
    Engine::Frame(0.01), Engine::Frame(0.01);
    EXPECT_EQ(first.Get() + second.Get(), line[0]);
    one.Stop();
    Engine::Frame(0.01), Engine::Frame(0.01);
    EXPECT_EQ(second.Get(), "Stay where you are.");
    EXPECT_TRUE(two.IsRunning() && controller.isTextControl);

    second.ThisObject().Destroy();
    EXPECT_LT(SecondsUntil([&] { return !controller.isTextControl; }), 0.3);

    RoutineHandle third = Type(first, line);
    Engine::Frame(0.01), Engine::Frame(0.01);
    controller.isTextControl = false;  // a panel closes
    RoutineHandle fourth = Type(Label("Fourth"), line);
    EXPECT_LT(SecondsUntil([&] { return !third.IsRunning(); }), 0.3);
    EXPECT_TRUE(fourth.IsRunning() && controller.isTextControl);
}

}  // namespace
