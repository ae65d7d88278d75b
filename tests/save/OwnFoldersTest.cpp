#include "save/OwnFolders.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <optional>

#include "TemporaryFolder.h"
#include "engine/Device.h"
#include "engine/Store.h"

namespace fs = std::filesystem;

// Whose save lies under the game's former title goes on with all of it, unless a game is using it or he has begun anew.
TEST(OwnFolders, TakeOverThoseOfAFormerTitle) {
    enum Given { Nothing, Old, OldInUse, Both, Backup, Foreign };
    const struct { Given given; const char *gold, *backup, *save; } cases[] = {{Nothing, "", "", "New"}, {Old, "old", "old", "New"}, {OldInUse, "old", "old", "Old"},
                                                                               {Both, "new", "new", "New"}, {Backup, "", "old", "New"}, {Foreign, "", "", "New"}};
    for (auto& [given, gold, backup, save] : cases) {
        SCOPED_TRACE(given);
        const TemporaryFolder temporary;
        const fs::path home = temporary.path;
        auto play = [&](const char* name, const char* what) {
            Store::Open(home / name);
            Store::SetText("Gold", what);
            Store::Save();
            fs::create_directories(home / (std::string(name) + "-cloud") / what);
        };
        if (given != Nothing && given != Foreign) play("Old", "old");
        if (given == Both) play("New", "new");
        if (given != OldInUse) Store::Close();
        if (given == Backup) fs::remove_all(home / "Old");
        if (given == Foreign) fs::create_directories(home / "Old/levels"), fs::create_directories(home / "Old/store.json");
        fs::create_directories(home / "New");
        for (int start : {1, 2}) {
            const OwnFolders own = OwnFolders::Find((home / "New/").string(), "Old");
            EXPECT_EQ(own.save, home / save) << start;
            EXPECT_EQ(own.cloud, own.save + "-cloud");
            EXPECT_TRUE(!*backup || fs::exists(fs::path(own.cloud) / backup));
            EXPECT_EQ(fs::exists(home / "Old/levels"), given == Foreign) << "another program's";
            if (given == OldInUse) continue;
            Store::Open(own.save);
            EXPECT_EQ(Store::GetText("Gold"), gold);
            Store::Close();
        }
        Store::Close();
    }
}

// A name without end is refused like any other when the disk is full.
TEST(OwnFolders, AreTheFormerOnesWhileThereIsNoRoomForNewOnes) {
    const TemporaryFolder home;
    const char* usual = std::getenv("XDG_DATA_HOME");
    const std::string before = usual ? usual : "";
    setenv("XDG_DATA_HOME", home.path.c_str(), 1);
    Device::Detect(std::string(300, 'x'), "Old");
    EXPECT_EQ(OwnFolders::Find(Device::facts.dataFolder, "Old").save, fs::path(home.path) / "Old");
    usual ? setenv("XDG_DATA_HOME", before.c_str(), 1) : unsetenv("XDG_DATA_HOME");
    Device::facts = {};
}
