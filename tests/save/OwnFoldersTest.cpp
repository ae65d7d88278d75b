#include "save/OwnFolders.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <optional>

#include "TemporaryFolder.h"
#include "engine/Store.h"

namespace fs = std::filesystem;

// Whose save lies under the game's former title goes on with all of it, unless a game is using it or he has begun anew.
TEST(OwnFolders, TakeOverThoseOfAFormerTitle) {
    enum Given { Nothing, Old, OldInUse, Both };
    const struct { Given given; const char* gold; const char* save; } cases[] = {{Nothing, "", "New"}, {Old, "old", "New"}, {OldInUse, "old", "Old"}, {Both, "new", "New"}};
    for (auto& [given, gold, save] : cases) {
        SCOPED_TRACE(gold);
        const TemporaryFolder temporary;
        const fs::path home = temporary.path;
        auto play = [&](const char* name, const char* what) {
            Store::Open(home / name);
            Store::SetText("Gold", what);
            Store::Save();
            fs::create_directories(home / (std::string(name) + "-cloud") / what);
        };
        if (given != Nothing) play("Old", "old");
        if (given == Both) play("New", "new");
        if (given != OldInUse) Store::Close();
        fs::create_directories(home / "New");
        for (int start : {1, 2}) {
            const OwnFolders own = OwnFolders::Find((home / "New/").string(), "Old");
            EXPECT_EQ(own.save, home / save) << start;
            EXPECT_EQ(own.cloud, own.save + "-cloud");
            EXPECT_TRUE(given == Nothing || fs::exists(fs::path(own.cloud) / gold));
            if (given == OldInUse) continue;
            Store::Open(own.save);
            EXPECT_EQ(Store::GetText("Gold"), gold);
            Store::Close();
        }
        Store::Close();
    }
}
