#include "engine/Engine.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "TemporaryFolder.h"
#include "engine/Clock.h"
#include "engine/Component.h"
#include "engine/Content.h"
#include "engine/Scene.h"
#include "engine/Store.h"
#include "engine/Task.h"

namespace {

struct Farewell : Component {
    void OnApplicationQuit() override { Say("quit"); }
    void OnDisabled() override { Say("disabled"); }
    void OnDestroyed() override {
        Say("destroyed");
        Engine::EndAfter(Finish());
    }
    Task<> Finish() {
        co_await Tasks::Run([] {});
        co_await NextTurn;
        Say("finished");
    }
    void Say(const std::string& word) { Store::SetText("said", Store::GetText("said") + word + " "); }
};
COMPONENT(Farewell);

struct Visitor : Component {
    void OnTick() override {
        ++frames;
        if (Clock::RealTime() >= end) Engine::Quit();
    }
    int frames = 0;
    double end = 0;  // s, real time
};
COMPONENT(Visitor);

// Draws 20 pictures a second, until three frames have come with one of them.
struct Painter : Component {
    void OnFirstFrame() override { Start(Paint()); }
    void OnTick() override {
        most = std::max(most, ++frames);
        if (most == 3 || Clock::RealTime() > end) Engine::Quit();
    }
    Routine Paint() {
        for (;; co_await EndOfFrame) {
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
            frames = 0;
        }
    }
    int frames = 0, most = 0;
    double end = Clock::RealTime() + 5;
};
COMPONENT(Painter);

TEST(Engine, ClosesInOrderAndTheStoreLast) {
    TemporaryFolder folder;
    PutContent("scenes/Last.xml", "<scene> <object name='A' persistent='true'> <Farewell/> </object> </scene>");
    Engine::Open({.noGraphics = true, .noSound = true, .save = folder.path, .firstScene = "Last"});
    EXPECT_EQ(Scenes::Current().name, "Last");
    for (int i = 0; i < 3; ++i) Engine::Frame(0.02);
    Engine::Quit();
    Engine::Run();  // ends at once
    Engine::Close();
    Store::Open(folder.path);
    EXPECT_EQ(Store::GetText("said"), "quit disabled destroyed finished ");
    Store::Close();
}

TEST(Engine, RestsWhileNoDisplayMakesItWait) {
    auto& visitor = Object::Make("Visitor").Add<Visitor>();
    visitor.end = Clock::RealTime() + 0.25;
    Engine::Run();
    EXPECT_LE(visitor.frames, 100) << "without a rest, hundreds of thousands; on a busy machine some more than the usual 15";
    visitor.ThisObject().Destroy();
    Engine::ResetStatics();
}

TEST(Engine, GoesOnBetweenTwoPicturesOfASlowDevice) {
    auto& painter = Object::Make("Painter").Add<Painter>();
    Engine::Run();
    EXPECT_EQ(painter.most, 3);
    painter.ThisObject().Destroy();
    Engine::ResetStatics();
}

TEST(Engine, DoesNotOpenWithoutAFirstScene) {
    TemporaryFolder folder;
    PutContent("scenes/Torn.xml", "<scene> <object");
    for (const char* name : {"Torn", "Missing"})
        EXPECT_THROW(Engine::Open({.noGraphics = true, .noSound = true, .save = folder.path, .firstScene = name}), Error);
    Store::Close();
}

TEST(Engine, ClocksFollowTheTimeScaleAndSlowFramesAreCapped) {
    struct Case { double seconds; float scale; double time, unscaled; } cases[] = {
        {0.02, 1, 0.02, 0.02}, {0.02, 0.5f, 0.01, 0.02}, {0.02, 0, 0, 0.02}, {3, 1, 0.1, 3}};
    for (auto& test : cases) {
        Clock::timeScale = test.scale;
        const double time = Clock::time, unscaled = Clock::unscaledTime;
        Engine::Frame(test.seconds);
        EXPECT_NEAR(Clock::time - time, test.time, 1e-6);
        EXPECT_NEAR(Clock::unscaledTime - unscaled, test.unscaled, 1e-9);
        EXPECT_FLOAT_EQ(Clock::delta, static_cast<float>(test.time));
    }
}

}  // namespace
