#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/time.h>

#include <csignal>

#include "Logged.h"
#include "Parts.h"
#include "Places.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Hooks.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/Store.h"

#if __has_feature(address_sanitizer)
extern "C" int dlclose(void*) { return 0; }  // what an unloaded graphics driver keeps would count as a leak
#endif

namespace {

char* logged = nullptr;
std::size_t loggedSize = 0, testStart = 0, lastAsked = 0;

std::string LoggedFrom(std::size_t start) {
    std::fflush(Log::file);
    return {logged + start, loggedSize - start};
}

int seed = 0;  // of this order; at the end the library names the next one

// How to repeat a run whose order was drawn.
std::string Again() {
    return GTEST_FLAG_GET(shuffle) ? "the same order again: ./test --gtest_random_seed=" + std::to_string(seed) + "\n" : "";
}

void Crash(int signal) {
    std::signal(signal, SIG_DFL);
    const testing::TestInfo* test = testing::UnitTest::GetInstance()->current_test_info();
    std::fprintf(stderr, "%s%s.%s crashed\n%s", LoggedFrom(testStart).c_str(), test ? test->test_suite_name() : "",
                 test ? test->name() : "", Again().c_str());
    std::raise(signal);
}

// A loop that a changed line of content has made endless fails its test, before it takes all the machine's memory.
const testing::TestInfo* running = nullptr;
int worked = 0;  // s

void LookWhetherItEnds(int) {
    constexpr int slowness = __has_feature(address_sanitizer) ? 4 : 1;
    constexpr int longest = 600 * slowness;         // s of work
    constexpr long largest = 3'000'000 * slowness;  // kB
    rusage used{};
    getrusage(RUSAGE_SELF, &used);
    if (++worked < longest && used.ru_maxrss < largest) return;
    dprintf(STDERR_FILENO, "%s.%s doesn't end: %d s, %ld MB\n", running->test_suite_name(), running->name(), worked, used.ru_maxrss / 1000);
    std::signal(SIGABRT, SIG_DFL);  // what it has logged may be the very problem
    std::abort();
}

void WatchEachSecond() {
    const itimerval second{{1, 0}, {1, 0}};  // of work, however busy the machine is
    std::signal(SIGPROF, &LookWhetherItEnds);
    setitimer(ITIMER_PROF, &second, nullptr);
}

// Every test finds a fresh world, and what it logs is shown when it fails. The output ends with one line that people and
// build servers read alike.
class Frame : public testing::EmptyTestEventListener {
    void OnTestProgramStart(const testing::UnitTest& all) override {
        seed = all.random_seed();
        WatchEachSecond();
    }
    void OnTestStart(const testing::TestInfo& test) override {
        running = &test;
        worked = 0;
        Engine::ResetStatics();
        Store::Close();
        Hooks::FreeDestroyed();  // what only they still held
        Random::Seed(1);
        Places::Begin();
        LoggedFrom(0);
        testStart = lastAsked = loggedSize;
    }
    void OnTestEnd(const testing::TestInfo& test) override {
        Hooks::DestroyTogether(std::vector(Hooks::Roots()));
        Hooks::FreeDestroyed();
        Clock::timeScale = 1;
        if (test.result()->Failed()) std::fputs(LoggedFrom(testStart).c_str(), stderr);
        Parts::Count(test.result()->Passed());
    }
    void OnTestProgramEnd(const testing::UnitTest& all) override {
        Places::Write();
        if (all.Failed()) std::printf("%s", Again().c_str());
        if (!Parts::ArePlayed()) std::printf("%d passed, %d failed\n", all.successful_test_count(), all.failed_test_count());
    }
};

}  // namespace

std::string Logged() {
    std::string text = LoggedFrom(lastAsked);
    lastAsked += text.size();
    return text;
}

int main(int count, char** arguments) {
    Log::file = open_memstream(&logged, &loggedSize);
#if !__has_feature(address_sanitizer)  // it has its own words for a crash
    for (int signal : {SIGSEGV, SIGABRT, SIGFPE, SIGILL}) std::signal(signal, &Crash);
#endif
    testing::InitGoogleTest(&count, arguments);
    testing::UnitTest::GetInstance()->listeners().Append(new Frame);
    if (Parts::ArePlayed()) return Parts::Play() ? 0 : 1;
    const bool failed = RUN_ALL_TESTS() != 0;
    const bool ranNone = testing::UnitTest::GetInstance()->test_to_run_count() == 0;  // a misspelled filter
    return failed || ranNone;
}
