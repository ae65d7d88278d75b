#include <gtest/gtest.h>

#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Hooks.h"

#if __has_feature(address_sanitizer)
extern "C" int dlclose(void*) { return 0; }  // what an unloaded graphics driver keeps would count as a leak
#endif

namespace {

// Every test finds a fresh world. The output ends with one line that people and build servers read alike.
class Frame : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { Engine::ResetStatics(); }
    void OnTestEnd(const testing::TestInfo&) override {
        Hooks::DestroyTogether(std::vector(Hooks::Roots()));
        Hooks::FreeDestroyed();
        Clock::timeScale = 1;
    }
    void OnTestProgramEnd(const testing::UnitTest& all) override {
        std::printf("%d passed, %d failed\n", all.successful_test_count(), all.failed_test_count());
    }
};

}  // namespace

int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    testing::UnitTest::GetInstance()->listeners().Append(new Frame);
    const bool failed = RUN_ALL_TESTS() != 0;
    const bool ranNone = testing::UnitTest::GetInstance()->test_to_run_count() == 0;  // a misspelled filter
    return failed || ranNone;
}
