#include "Play.h"
#include "TemporaryFolder.h"
#include "engine/Error.h"
#include "engine/Store.h"

namespace {

namespace fs = std::filesystem;

struct Case {
    const char* name;
    void (*harm)(const std::string& folder);
    bool isTold;
};
constexpr Case cases[] = {
    {"sound", [](const std::string&) {}, false},
    {"cut off", [](const std::string& folder) { fs::resize_file(folder + "/store.1", 100); }, true},
    {"can't be written", [](const std::string& folder) { fs::create_directories(folder + "/store.new/in the way"); }, true},
};

}  // namespace

TEST(SaveNotice, TellsInTheCampWhatHappenedAndThePlayerGoesOn) {
    for (const auto& [name, harm, isTold] : cases) {
        SCOPED_TRACE(name);
        const TemporaryFolder folder;
        Store::Open(folder.path);
        Store::SetInt("Gold", 900);
        Store::Close();
        harm(folder.path);
        Store::Open(folder.path);
        Store::SetBool("Vibration", true);
        try {
            Store::Save();  // else its thread takes its time
        } catch (const Error&) {
        }
        {
            Play play("Game");
            play.Wait(3);
            const bool isAsking = play.State()["panels"] == nlohmann::json{"alert"};
            EXPECT_EQ(isAsking, isTold);
            if (isAsking) play.Press("Confirm").Wait(0.3);
            const nlohmann::json before = play.State();
            EXPECT_EQ(before["gold"], 900);
            EXPECT_EQ(play.Key("Up").Wait(0.5).State()["hero"]["y"], before["hero"]["y"].get<int>() + 1);
        }
        fs::remove_all(folder.path + "/store.new");
        Store::Close();
    }
}
