#include "Play.h"
#include "TemporaryFolder.h"
#include "engine/Error.h"
#include "engine/Store.h"

namespace {

namespace fs = std::filesystem;

struct Case {
    const char* name;
    void (*harm)(const std::string& folder);
    bool isTold, hasBackup;  // which he may look at then
};
constexpr Case cases[] = {
    {"sound", [](const std::string&) {}, false, false},
    {"cut off", [](const std::string& folder) { fs::resize_file(folder + "/store.1", 100); }, true, true},
    {"can't be written", [](const std::string& folder) { fs::create_directories(folder + "/store.new/in the way"); }, true, false},
};

}  // namespace

TEST(SaveNotice, TellsInTheCampWhatHappenedAndThePlayerGoesOn) {
    for (const auto& [name, harm, isTold, hasBackup] : cases) {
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
            auto isAsking = [&] { return play.State()["panels"] == nlohmann::json{"alert"}; };
            EXPECT_EQ(isAsking(), isTold);
            if (isTold) play.Press("Confirm").Wait(0.5);
            EXPECT_EQ(play.State()["panels"] == nlohmann::json{"CloudPopup"}, hasBackup);
            if (hasBackup) play.Press("Leave").Wait(0.3);
            const nlohmann::json before = play.State();
            EXPECT_EQ(before["gold"], 900);
            EXPECT_EQ(play.Key("Up").Wait(0.5).State()["hero"]["y"], before["hero"]["y"].get<int>() + 1);
            if (fs::remove_all(folder.path + "/store.new")) {
                Store::Save();
                play.Wait(0.1);
                EXPECT_TRUE(isAsking()) << "all is saved again";
            }
        }
        Store::Close();
    }
}
