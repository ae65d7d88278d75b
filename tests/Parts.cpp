#include "Parts.h"

#include <gtest/gtest.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <ctime>
#include <vector>

namespace {

struct Tally {
    int passed, failed;
    bool isWhole;  // no test has ended the process
};

struct Part {
    pid_t process;
    std::FILE* said;
    Tally& tally;  // shared with its process
};

Tally* ours = nullptr;

int Wanted() {
    const char* parts = std::getenv("PARTS");
    return parts ? std::atoi(parts) : 1;
}

[[noreturn]] void PlayOne(int part, int parts, const Part& self) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);  // whoever ends the tests ends all of them
    ours = &self.tally;
    dup2(fileno(self.said), STDOUT_FILENO);
    dup2(fileno(self.said), STDERR_FILENO);
    setenv("GTEST_TOTAL_SHARDS", std::to_string(parts).c_str(), 1);
    setenv("GTEST_SHARD_INDEX", std::to_string(part).c_str(), 1);
    const int result = RUN_ALL_TESTS();
    ours->isWhole = true;
    std::exit(result);
}

void Show(std::FILE* said) {
    std::rewind(said);
    char text[4096];
    while (const std::size_t size = std::fread(text, 1, sizeof text, said)) std::fwrite(text, 1, size, stdout);
}

}  // namespace

bool Parts::ArePlayed() {
    const bool isOneTable = std::getenv("PLACES");  // each part would write its own over it
    return Wanted() > 1 && !isOneTable && !GTEST_FLAG_GET(list_tests);
}

void Parts::Count(bool hasPassed) {
    if (ours) ++(hasPassed ? ours->passed : ours->failed);
}

bool Parts::Play() {
    const int count = Wanted();
    void* const shared = mmap(nullptr, sizeof(Tally) * count, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    // One seed for all: whoever repeats it has the same order in each part.
    if (GTEST_FLAG_GET(random_seed) == 0) GTEST_FLAG_SET(random_seed, static_cast<int>(std::time(nullptr) % 99999) + 1);

    std::vector<Part> parts;
    for (int part = 0; part < count; ++part) {
        parts.push_back({0, std::tmpfile(), static_cast<Tally*>(shared)[part]});
        parts.back().process = fork();
        if (parts.back().process == 0) PlayOne(part, count, parts.back());
    }

    Tally all{};
    for (std::size_t left = parts.size(); left > 0; --left) {
        int status = 0;
        const pid_t ended = wait(&status);
        const Part& part = *std::ranges::find(parts, ended, &Part::process);
        if (status != 0 || !part.tally.isWhole) Show(part.said);
        const bool leaks = status != 0 && part.tally.failed == 0;  // as the sanitizers say at the end
        if (!part.tally.isWhole || leaks) ++part.tally.failed;
        all.passed += part.tally.passed;
        all.failed += part.tally.failed;
    }
    std::printf("%d passed, %d failed\n", all.passed, all.failed);
    return all.failed == 0 && all.passed > 0;  // none: a misspelled filter
}
