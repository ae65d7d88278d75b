/*
 * Checks what a player's device asks of the framework: guarded calls that log an error and go on,
 * a set that survives storing, a frame rate chosen from device facts, its reduction under heat,
 * and the start of the cloud once there is a network. The tests write static facts such as
 * Device::facts or Platform::isOnline, add a component to a fresh object and run frames by hand.
 * Then they read the static result. As that state is shared, a test sets the facts it depends on
 * before the first frame.
 */
#include <gtest/gtest.h>

#include "TemporaryFolder.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/Hooks.h"
#include "engine/platform/Platform.h"
#include "framework/CodeStyleGuide.h"
#include "framework/Debug.h"
#include "framework/Extensions.h"
#include "framework/ThermalStateMonitor.h"
#include "platform/CrashManager.h"
#include "platform/ProgressionFunnel.h"

namespace {

// The one line that a call logs, without its time.
std::string Logged(const std::function<void()>& call) {
    // The history is emptied first, so the count belongs to this call alone. A single line loses
    // its first 15 characters; any other number of lines comes back as text such as "0 lines",
    // which makes a wrong count readable in the failed comparison.
    Logger::ClearHistory();
    call();
    auto lines = Logger::LogHistory();
    return lines.size() == 1 ? lines[0].substr(15) : std::to_string(lines.size()) + " lines";
}

TEST(GuardedCalls, LogWhatWentWrongAndGoOn) {
    using Quality = CodeStyleGuide::CodeQuality;
    // The braces in the message show that an error's text is logged as it is and not taken for a
    // format with a missing argument.
    auto fail = [] { throw Error("no {} network"); };
    EXPECT_EQ(Logged([&] { Quality::SafeExecute(fail, "Manager", "LoadAchievement"); }),
              "[Error] [Manager] Error in LoadAchievement: no {} network");
    EXPECT_EQ(Logged([] { Quality::SafeExecute(nullptr, "Manager", "x"); }), "0 lines");
    EXPECT_EQ(Quality::SafeExecute<int>([]() -> int { throw Error("x"); }, "", "x", 7), 7);
    EXPECT_EQ(Quality::SafeExecute<int>([] { return 8; }, "", "x", 7), 8);
    EXPECT_EQ(Logged([&] { CodeStyleGuide::ErrorHandling::SafeExecute(fail, "Attack", "Player"); }),
              "[Error] [Player - Attack] Exception: no {} network\nStack Trace: ");
    EXPECT_EQ(Logged([] { EXPECT_FALSE(Quality::ValidateRange(5, 0, 4, "x", "")); }),
              "[Warning] Value out of range: x = 5, expected range: [0, 4]");
    EXPECT_TRUE(Quality::ValidateRange(4, 0, 4, "x", ""));
    EXPECT_EQ(Logged([] { EXPECT_FALSE(Quality::ValidateString("", "name", "")); }), "[Warning] Empty or null string: name");
    Log::exceptions.clear();
}

TEST(SerializableHashSet, KeepsWhatWasOnceStored) {
    SerializableHashSet<std::string> set;
    set.insert({"a", "b"});
    set.BeforeStoring();
    // The second storing happens without "b", yet loading brings back both entries: storing adds
    // to what was stored before and does not remove what has since been erased.
    set.erase("b");
    set.BeforeStoring();
    set.AfterLoading();
    EXPECT_EQ(set.size(), 2u);
}

TEST(AutoFrameRate, FollowsTheDevice) {
    struct Case {
        int memory, processors, levels, target, quality;
    };
    // Memory and processors both have to suffice: 6000 with 4 processors gets 30, just like 3000
    // with 8. Zeros get 60 and not the low target, and with a single quality level the index stays
    // 0.
    for (Case test : {Case{3000, 8, 3, 30, 0}, Case{6000, 8, 3, 60, 1}, Case{6000, 4, 3, 30, 0}, Case{0, 0, 1, 60, 0}}) {
        Device::facts.memory = test.memory, Device::facts.processors = test.processors;
        Device::facts.qualityLevels = test.levels;
        Object& object = Object::Make("Frames");
        object.Add<AutoFrameRate>();
        Engine::Frame(0.1);
        EXPECT_EQ(Device::targetFrameRate, test.target) << test.memory;
        EXPECT_EQ(Device::qualityLevel, test.quality) << test.memory;
        // Only one controller is in charge at a time, so this one has to go before the next case
        // makes its own.
        object.Destroy();
    }
}

TEST(AutoFrameRate, OneIsInCharge) {
    auto make = [](bool isPrimary, int target) {
        auto& rate = Object::Make("Frames").Add<AutoFrameRate>();
        rate.isPrimaryController = isPrimary, rate.midRangeTarget = target;
        return Ref(&rate);
    };
    // The first primary one wins: 90 beats the 50 that came earlier without being primary and the
    // 91 that is primary but came later.
    make(false, 50);
    auto primary = make(true, 90);
    make(false, 51);
    make(true, 91);
    Engine::Frame(0.1);
    EXPECT_EQ(Device::targetFrameRate, 90);
    primary->OnLowMemory();
    EXPECT_EQ(Device::targetFrameRate, 30);
}

TEST(ThermalStateMonitor, SlowsDownAtOnceAndRecoversLate) {
    int state = 0;
    // The test's variable is captured by reference, so a case changes the reading while the
    // monitor runs. A negative number stands for a device that refuses to answer.
    Device::thermalState = [&] { return state < 0 ? throw Error("no permission") : state; };
    Object& object = Object::Make("Frames");
    object.Add<AutoFrameRate>();
    object.Add<ThermalStateMonitor>();
    struct Case {
        int state, target;
    };
    Engine::Frame(0.1);
    // A case lasts 100 frames of 0.1, so ten seconds. State 3 brings 30 within its own case, but
    // after state 5 two whole cases of 0 are not enough to recover. 60 is back only by the end of
    // the last case, and the unreadable one before it changes nothing by itself.
    for (Case test : {Case{2, 60}, {3, 30}, {0, 30}, {2, 30}, {5, 30}, {0, 30}, {0, 30}, {-1, 30}, {0, 60}}) {
        state = test.state;
        for (int i = 0; i < 100; ++i) Engine::Frame(0.1);
        EXPECT_EQ(Device::targetFrameRate, test.target) << test.state;
    }
    EXPECT_EQ(Logger::LogHistory().size(), 1u) << "an unreadable state is reported once";
}

TEST(CrashManager, StartsTheCloudOnceOnline) {
    ProgressionFunnel::AnalyticsReady = false;
    TemporaryFolder folder;
    Platform::UseEmbedded(folder.path, "");
    Platform::isOnline = false;
    Object::Make("Crash").Add<CrashManager>();
    for (int i = 0; i < 5; ++i) Engine::Frame(0.1);
    EXPECT_FALSE(Platform::cloud->IsReady());
    // The component made while offline is kept, so it has to notice the network by itself in the
    // frames that follow.
    Platform::isOnline = true;
    for (int i = 0; i < 5; ++i) Engine::Frame(0.1);
    EXPECT_TRUE(ProgressionFunnel::AnalyticsReady);
}

}  // namespace
