#include <gtest/gtest.h>

#include "characters/Arena.h"
#include "data/AlterTypes.h"
#include "data/ArcadeTypes.h"
#include "engine/Store.h"

TEST(Relics, AreFoundForGoodAndOfferedAtOnce) {
    Arena arena;
    AlterManager& relics = arena.alters;
    EXPECT_EQ(relics.owned.List().size(), 22) << "a new player's";
    EXPECT_EQ(relics.notOwnAlterList().size(), Kinds<AlterType>().size() - 22);
    EXPECT_TRUE(Store::Has("AlterType6") && Store::Has("BanAlterType6") && !Store::Has("SpiritAlterType1"));

    const struct { AlterType relic; const char* word; int bit; } cases[] = {
        {AlterType::RedEye, "AlterType1", 30}, {AlterType::BlueEye, "AlterType2", 0}, {AlterType::SisyphusStone, "AlterType6", 17}};
    for (auto& [relic, word, bit] : cases) {
        SCOPED_TRACE(word);
        const int before = Store::GetInt(word);
        auto isIt = [relic](AlterType kind) { return kind == relic; };
        EXPECT_EQ(relics.Draw(isIt), AlterType::Total);
        relics.GetNewAlter(relic);
        EXPECT_EQ(Store::GetInt(word), before | 1 << bit);
        EXPECT_EQ(relics.Draw(isIt), relic);
        relics.banned.Set(relic, true);
        EXPECT_EQ(relics.Draw(isIt), AlterType::Total);
        for (int twice = 0; twice < 2; ++twice) relics.RemoveAlter(relic);
        EXPECT_EQ(Store::GetInt(word), before) << "what isn't owned can't be removed";
    }
    for (int unknown : {-1, Int(AlterType::Total), mostBlessings - 1, mostBlessings, 1000}) relics.GetNewAlter(AlterType{unknown});
    EXPECT_EQ(relics.owned.List().size(), 22);
    EXPECT_EQ(Store::GetInt("AlterType6"), 0);
}

TEST(Relics, SomeSpoilAnArcadeMode) {
    using enum AlterType;
    Arena arena;
    ArcadeManager& arcade = arena.arcade;
    const ArcadeMode modes[] = {ArcadeMode::EnemyWave, ArcadeMode::RageModeAbyss, ArcadeMode::RandomAlterPalace, ArcadeMode::ShacklesAlterPalace};
    const struct { AlterType relic; bool mayCome[4]; } cases[] = {
        {GoldenKey, {true, false, false, false}}, {Contract, {true, true, true, false}}, {Heart, {true, true, true, true}}, {Shuffle, {}}};
    for (auto& [relic, mayCome] : cases) {
        for (int mode = 0; mode < 4; ++mode) {
            arcade.played = modes[mode];
            EXPECT_EQ(arena.alters.ShuffleAlterCheck(relic), mayCome[mode]) << Name(relic) << " in mode " << mode;
        }
    }
}

TEST(Relics, EachBanHasItsPlace) {
    for (AlterType kind : {AlterType::Move, AlterType::Attack, AlterType::Fire, AlterType::Heart, AlterType::Fork}) AlterManager::banned.Set(kind, true);
    AlterManager::banned.Set(AlterType::Laser, true);  // not owned any more
    Arena arena;
    EXPECT_EQ(arena.alters.BanCount() + arena.alters.BanPlus, 5);
    EXPECT_EQ(arena.alters.notBanAlterList().size(), 17);
}
