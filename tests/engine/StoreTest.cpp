#include "engine/Store.h"

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <random>
#include <thread>

#include "Logged.h"
#include "TemporaryFolder.h"
#include "engine/Database.h"
#include "engine/Device.h"
#include "engine/Error.h"
#include "engine/SecondStart.h"

namespace {

namespace fs = std::filesystem;

class StoreTest : public testing::Test {
protected:
    ~StoreTest() override { Store::Close(); }
    void Reopen() const { Store::Open(folder); }

    TemporaryFolder temporary;
    const std::string folder = temporary.path;
};

TEST_F(StoreTest, TellsASecondStartWhereTheGameRuns) {
    Device::facts.dataFolder = folder;
    std::thread second([this] { EXPECT_TRUE(SecondStart::Call(folder)); });
    while (!fs::exists(fs::path(folder) / "come")) std::this_thread::yield();
    while (fs::exists(fs::path(folder) / "come")) SecondStart::Answer();
    second.join();
    EXPECT_FALSE(SecondStart::Call(folder + "/missing")) << "nobody can be told";
}

TEST_F(StoreTest, KeepsEachTypeAndGivesTheDefaultForAnother) {
    Reopen();
    Store::SetInt("int", -7);
    Store::SetFloat("float", 0.1f);
    Store::SetBool("bool", true);
    Store::SetText("text", "열쇠;'--\n");
    Store::SetText("gone", "x");
    Store::Save();
    Store::Delete("gone");
    for (int run = 0; run < 2; ++run) {
        EXPECT_EQ(Store::GetInt("int", 5), -7);
        EXPECT_EQ(Store::GetFloat("float"), 0.1f);
        EXPECT_EQ(Store::GetBool("bool"), true);
        EXPECT_EQ(Store::GetText("text"), "열쇠;'--\n");
        EXPECT_FALSE(Store::Has("gone"));
        EXPECT_EQ(Store::GetInt("text", 5), 5);
        EXPECT_EQ(Store::GetInt("float", 5), 5);
        EXPECT_EQ(Store::GetText("int", "none"), "none");
        EXPECT_EQ(Store::GetFloat("int"), -7);
        EXPECT_EQ(Store::GetBool("missing", true), true);
        Reopen();
    }
}

// A manager with a copy of a value.
struct Purse : Mortal {
    Purse() { Store::TakenBack.Add(this, &Purse::Read); }
    void Read() { gold = Store::GetInt("Gold"); }
    void Pay(int price) {
        Store::SetInt("Gold", gold -= price);
        Store::Save();
    }
    int gold = 0;
};

TEST_F(StoreTest, TransactionHoldsTogetherWhatEachRuleSaves) {
    Reopen();
    Purse purse;
    Store::SetInt("Gold", 100);
    Store::SetText("Offer", "hero");
    purse.Read();
    auto buy = [&](bool fails) {
        Store::Transaction purchase;
        purse.Pay(40);
        {
            Store::Transaction part;
            Store::SetInt("Hero", 1);
            Store::Delete("Offer");
        }
        if (fails) throw Error("no such hero");
    };
    EXPECT_THROW(buy(true), Error);
    EXPECT_EQ(purse.gold, 100);
    EXPECT_FALSE(Store::Has("Hero"));
    EXPECT_EQ(Store::GetText("Offer"), "hero");
    buy(false);
    Reopen();
    EXPECT_EQ(Store::GetInt("Gold"), 60);
    EXPECT_EQ(Store::GetInt("Hero"), 1);
    EXPECT_FALSE(Store::Has("Offer"));
}

TEST_F(StoreTest, FullDiskCostsNothingButTheTransaction) {
    Reopen();
    Store::SetInt("Gold", 100);
    Store::Save();
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    rlimit full{1, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    Store::SetInt("Gold", 90);
    EXPECT_THROW(Store::Save(), Error);
    auto buy = [] {
        Store::Transaction purchase;
        Store::SetInt("Gold", 50);
    };
    EXPECT_THROW(buy(), Error);
    EXPECT_EQ(Store::GetInt("Gold"), 90);
    setrlimit(RLIMIT_FSIZE, &usual);
    Store::Save();
    Reopen();
    EXPECT_EQ(Store::GetInt("Gold"), 90);
}

TEST_F(StoreTest, GameGoesOnWhereNothingCanBeSaved) {
    std::ofstream(folder + "/file") << "in the way";
    Store::Open(folder + "/file/save");
    Store::SetInt("Gold", 90);
    EXPECT_THROW(Store::Save(), Error);
    EXPECT_EQ(Store::GetInt("Gold"), 90);
}

// One of the files in a folder loses a bit, its end, a block or itself.
std::string DamageOneFile(const std::string& folder, std::mt19937& random) {
    std::vector<fs::path> files;
    for (auto& file : fs::directory_iterator(folder)) files.push_back(file.path());
    std::ranges::sort(files);
    const fs::path& file = files[random() % files.size()];
    const auto size = fs::file_size(file), place = random() % size;
    const auto harm = random() % 4;
    std::fstream stream(file, std::ios::in | std::ios::out | std::ios::binary);
    if (harm == 0) {
        const auto flipped = static_cast<char>(stream.seekg(static_cast<std::streamoff>(place)).get() ^ 1 << random() % 8);
        stream.seekp(static_cast<std::streamoff>(place)).put(flipped);
    }
    if (harm == 1) stream.seekp(static_cast<std::streamoff>(place)) << std::string(std::min<std::size_t>(size - place, 512), '\0');
    stream.close();
    if (harm == 2) fs::resize_file(file, place);
    if (harm == 3) fs::remove(file);
    constexpr const char* names[] = {"flipped a bit of ", "zeros in ", "cut off ", "removed "};
    return names[harm] + file.filename().string() + " at " + std::to_string(place);
}

TEST_F(StoreTest, DamageCostsTheLastChangeAtMostAndIsTold) {
    Reopen();
    for (int i = 0; i < 50; ++i) Store::SetText("Diary" + std::to_string(i), "day\t" + std::to_string(i) + "\n");
    std::mt19937 random(1);
    for (int day = 1; day <= 200; ++day) {
        Store::SetInt("Gold", day);
        Store::Save();
        Store::SetFloat("Hunger", static_cast<float>(day) / 3);
        Store::Close();
        const std::string harm = DamageOneFile(folder, random);
        Logged();
        Reopen();
        if (harm.find("store.db") == std::string::npos) {  // which nobody needs
            ASSERT_NE(Store::DamageReport(), "") << harm;
            ASSERT_NE(Logged(), "") << harm;
        }
        ASSERT_EQ(Store::GetInt("Gold"), day) << harm;
        ASSERT_EQ(Store::GetText("Diary7"), "day\t7\n") << harm;
        if (day % 2) Store::Save();  // else the next start mends it
        Reopen();
        ASSERT_EQ(Store::DamageReport(), "") << "after " << harm;
        for (auto& file : fs::directory_iterator(folder))
            if (file.path().string().find("damaged") != std::string::npos) fs::remove(file);
    }
}

TEST_F(StoreTest, OtherProgramsReadAndChangeItsValues) {
    Reopen();
    Store::SetInt("Gold", 100);
    Store::SetText("Name", "Tom");
    Store::Close();
    {
        Database table(folder + "/store.db", Database::Access::Plain);
        Statement gold(table, "SELECT value FROM entries WHERE key = 'Gold'");
        ASSERT_TRUE(gold.Step());
        EXPECT_EQ(gold.Int(0), 100);
    }
    Reopen(), Store::SetInt("Gold", 90), Store::Close();
    {
        Database table(folder + "/store.db", Database::Access::Plain);
        table.Run("UPDATE entries SET value = 500 WHERE key = 'Gold'");
    }
    Reopen();
    EXPECT_EQ(Store::GetInt("Gold"), 500);
    EXPECT_EQ(Store::GetText("Name"), "Tom");
    Store::SetInt("Gold", 400);
    Store::Save();
    Reopen(), Reopen();
    EXPECT_EQ(Store::GetInt("Gold"), 400) << "taken over once";
    Store::Close();

    for (auto& file : fs::directory_iterator(folder)) fs::remove(file);
    {
        Database made(folder + "/store.db", Database::Access::Plain);  // a save that only a program has written
        made.Run("CREATE TABLE entries (key TEXT PRIMARY KEY, value) WITHOUT ROWID");
        made.Run("INSERT INTO entries VALUES ('Gold', 7)");
    }
    Reopen();
    EXPECT_EQ(Store::GetInt("Gold"), 7);
}

TEST_F(StoreTest, TwoDamagedFilesMakeOneGoodOne) {
    Reopen();
    Store::SetInt("Gold", 100);
    Store::SetInt("Keys", 3);
    Store::Close();
    for (auto [file, key] : {std::pair("/store.1", "Gold"), std::pair("/store.2", "Keys")}) {
        std::fstream stream(folder + file, std::ios::in | std::ios::out);
        const std::string text(std::istreambuf_iterator<char>(stream), {});
        stream.seekp(static_cast<std::streamoff>(text.find(key))) << "X";
    }
    Reopen();
    EXPECT_NE(Logged(), "");
    EXPECT_EQ(Store::GetInt("Gold"), 100);
    EXPECT_EQ(Store::GetInt("Keys"), 3);
}

TEST_F(StoreTest, TheLastEndOutlivesALossOfBothFiles) {
    Reopen();
    Store::SetInt("Gold", 100);
    Store::Close();
    for (const char* file : {"/store.1", "/store.2"}) std::ofstream(folder + file) << std::string(5000, '\0');  // as after a power cut
    for (const bool isToldOf : {true, false}) {
        Reopen();
        EXPECT_EQ(Store::DamageReport() != "", isToldOf);
        EXPECT_EQ(Store::GetInt("Gold"), 100);
    }
}

bool HoldsWhatWasSaved(int deal) {
    return Store::DamageReport().empty() && Store::GetInt("Price") == Store::GetInt("Goods") && Store::GetInt("Price") >= deal;
}

// Looks at what its predecessor left, then plays until a signal ends the process; in every second life not before
// something was saved. A price and its goods are always written together, in different ways, and reported once saved.
[[noreturn]] void PlayUntilKilled(const std::string& folder, int savedBefore, unsigned microseconds, int report) {
    bool isSafe = microseconds % 2;
    if (!isSafe) ualarm(microseconds, 0);
    auto tell = [&](int deal) {
        if (write(report, &deal, sizeof deal) < 0) std::abort();
        if (std::exchange(isSafe, false)) ualarm(microseconds, 0);
    };
    Store::Open(folder);
    if (!HoldsWhatWasSaved(savedBefore)) std::abort();
    for (int deal = Store::GetInt("Price") + 1;; ++deal) {
        if (deal % 2) {
            {
                Store::Transaction purchase;
                Store::SetInt("Price", deal);
                Store::Save();
                Store::SetInt("Goods", deal);
            }
            tell(deal);
        } else {
            Store::SetInt("Price", deal);
            Store::SetInt("Goods", deal);
            Store::EndFrame();
            if (deal % 4) continue;
            Store::Save();
            tell(deal);
        }
    }
}

TEST_F(StoreTest, KilledProcessLosesNothingSavedAndHalvesNothing) {
    struct Lane {
        std::string folder;
        int saved = 0, report[2] = {};
        pid_t player = 0;
    };
    Reopen(), Store::SetInt("Price", 0), Store::Save(), Store::Close();  // else each process binds the functions anew
    std::vector<Lane> lanes(8);
    for (Lane& lane : lanes) lane.folder = folder + "/" + std::to_string(&lane - lanes.data());
    constexpr int rounds = __has_feature(address_sanitizer) ? 4 : 25;
    std::mt19937 random(1);
    int deals = 0;
    for (int round = 0; round < rounds; ++round) {
        for (Lane& lane : lanes) {
            ASSERT_EQ(pipe(lane.report), 0);
            const unsigned life = 1 + random() % 4'000;
            lane.player = fork();
            if (lane.player == 0) PlayUntilKilled(lane.folder, lane.saved, life, lane.report[1]);
            close(lane.report[1]);
        }
        for (Lane& lane : lanes) {
            int status = 0;
            for (int deal; read(lane.report[0], &deal, sizeof deal) == sizeof deal; ++deals) lane.saved = deal;
            close(lane.report[0]);
            waitpid(lane.player, &status, 0);
            ASSERT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGALRM) << "after " << lane.saved;
        }
    }
    EXPECT_GT(deals, rounds) << "hardly anything was tried";
    for (Lane& lane : lanes) {
        Store::Open(lane.folder);
        EXPECT_TRUE(HoldsWhatWasSaved(lane.saved));
    }
}

}  // namespace
