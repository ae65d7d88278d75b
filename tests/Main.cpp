#include <gtest/gtest.h>

namespace {

// Ends the output with one line that people and build servers read alike.
class ClosingLine : public testing::EmptyTestEventListener {
    void OnTestProgramEnd(const testing::UnitTest& all) override {
        std::printf("%d passed, %d failed\n", all.successful_test_count(), all.failed_test_count());
    }
};

}  // namespace

int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    testing::UnitTest::GetInstance()->listeners().Append(new ClosingLine);
    const bool failed = RUN_ALL_TESTS() != 0;
    const bool ranNone = testing::UnitTest::GetInstance()->test_to_run_count() == 0;  // a misspelled filter
    return failed || ranNone;
}
