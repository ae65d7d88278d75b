#include <gtest/gtest.h>

#include "data/Infomation.h"
#include "meta/PlayerSelect.h"

namespace {

struct Roster : testing::Test {
    void SetUp() override {
        for (PlayerType hero : Kinds<PlayerType>()) Infomation::playerUnlock[hero] = 1;
    }
    void TearDown() override { Store::Close(); }
    static void Set(PlayerType hero, int level, int pieces) { Infomation::playerLevel[hero] = level, Infomation::playerPiece[hero] = pieces; }
    static void SetAll(const auto& heroes, int level) {
        for (PlayerType hero : heroes) Infomation::playerLevel[hero] = level;
    }
};

TEST_F(Roster, PiecesBecomeLevels) {
    using enum PlayerType;
    struct Case { int level, pieces, more, levelAfter, piecesAfter, priceAfter; };
    for (const Case& each : {Case{0, 8, 4, 0, 12, 2000}, {0, 18, 4, 1, 2, 7000}, {0, 16, 8, 1, 4, 6500}, {4, 56, 4, 5, 60, 0}, {5, 60, 4, 5, 60, 0}}) {
        Set(Monk, each.level, each.pieces);
        EXPECT_EQ(PlayerSelect::AddPieces(Monk, each.more), each.level == 4);
        EXPECT_EQ(Infomation::playerLevel[Monk], each.levelAfter);
        EXPECT_EQ(Infomation::playerPiece[Monk], each.piecesAfter);
        EXPECT_EQ(PlayerSelect::expBuyLevelPrice(Monk), each.priceAfter);
    }
}

TEST_F(Roster, WhoIsAtHisLastLevelIsSummonedNoMore) {
    const auto normal = PlayerSelect::gachaNormalPlayerList(), special = PlayerSelect::gachaSpecialPlayerList();
    EXPECT_EQ(normal.size(), 16u);
    EXPECT_EQ(special.size(), 10u);
    EXPECT_FLOAT_EQ(PlayerSelect::gachaSpecialRate(), 6.875f);
    SetAll(normal, Infomation::maxLevel);
    EXPECT_EQ(PlayerSelect::gachaSpecialRate(), 100);
    SetAll(special, Infomation::maxLevel);
    EXPECT_EQ(PlayerSelect::gachaSpecialRate(), 0);
    Infomation::playerUnlock[normal[3]] = 0;  // whom he hasn't is there, whatever his level
    EXPECT_EQ(PlayerSelect::gachaNormalPlayerList(), std::vector{normal[3]});
}

}  // namespace
