#include <SDL_filesystem.h>
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <cstdio>
#include <memory>

#include "TemporaryFolder.h"

// The game as whoever starts it meets it.
namespace {

struct Ending {
    int code;
    std::string said;
};

Ending Start(const std::string& words, const std::string& commands = "") {
    const std::unique_ptr<char, void (*)(void*)> folder(SDL_GetBasePath(), &SDL_free);
    std::FILE* game = popen(("echo '" + commands + "' | '" + folder.get() + "game' " + words + " 2>&1").c_str(), "r");
    std::string said;
    for (int letter; (letter = std::fgetc(game)) != EOF;) said += static_cast<char>(letter);
    return {WEXITSTATUS(pclose(game)), said};
}

}  // namespace

TEST(Program, PlaysByCommandsAndSavesWhereItIsTold) {
    TemporaryFolder folder;
    const Ending played = Start("--script - --seed 3 --save " + folder.path + "/saved", "enter Crossing\nhold Up 0.5\nstate\nquit");
    EXPECT_EQ(played.code, 0) << played.said;
    EXPECT_NE(played.said.find(R"("name":"Crossing")"), std::string::npos) << played.said;
    EXPECT_TRUE(std::filesystem::exists(folder.path + "/saved/store.db"));
}

TEST(Program, TellsWhatIsWrong) {
    const struct {
        const char *words, *commands;
        int code;
        const char* said;
    } cases[] = {
        {"--help", "", 0, "--script FILE"},
        {"--seed", "", 2, "--script FILE"},
        {"--seed 3x", "", 2, "--script FILE"},
        {"--script /nowhere", "", 1, "can't read /nowhere"},
        {"--script -", "dance", 1, "no such command: dance"},
    };
    for (auto& [words, commands, code, said] : cases) {
        const Ending ended = Start(words, commands);
        EXPECT_EQ(ended.code, code) << words << ": " << ended.said;
        EXPECT_NE(ended.said.find(said), std::string::npos) << words << ": " << ended.said;
    }
}
