#include <gtest/gtest.h>

#include "Bless.h"
#include "characters/Arena.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "heroes/SecondShadow.h"

namespace {

class ShadowsTest : public testing::Test {
protected:
    void SetUp() override {
        arena.game.FloorStart(true);
        arena.room->mapType = MapType::MapStage;
        hero.Init();
    }
    Enemy& Foe(int x, int y) {
        Enemy& foe = arena.PlaceMonster({static_cast<float>(x), static_cast<float>(y)}, 10000);
        foe.SetShield(0), foe.SetHP(10000);
        arena.room->enemyList.push_back(&foe);
        return foe;
    }
    static int Lost(const Enemy& foe) { return 10000 - foe.HP(); }
    Arena arena;
    BuffDebuffManager& buffs = arena.buffs;
    Player& hero = arena.Enter("SwordMan", {3, 3});
};

}  // namespace

// It strikes whom he strikes if it can, else somebody beside it, and it goes where he has gone.
TEST_F(ShadowsTest, StrikesWithTheHero) {
    Enemy &left = Foe(2, 3), &right = Foe(4, 3);
    Bless(AlterType::SecondShadow);
    arena.Pass(buffs.Data().secondShadowTime + 0.1);
    const Ref<SecondShadow> shadow = buffs.SecondShadow;
    ASSERT_TRUE(shadow);
    for (int i = 0; i < 4; ++i) {
        shadow->ShadowAttack(right.ThisNode);
        arena.Pass(1);
    }
    EXPECT_EQ(Lost(right), 4 * hero.GetDamage());
    EXPECT_EQ(Lost(left), 0);
    shadow->ShadowAttack(hero.ThisNode);
    arena.Pass(1);
    EXPECT_EQ(Lost(right) + Lost(left), 5 * hero.GetDamage());
    buffs.AlterOff(AlterType::SecondShadow);
    EXPECT_FALSE(buffs.SecondShadow);
}

TEST_F(ShadowsTest, ANinjasStaysInNoRoomThatHeLeaves) {
    Bless(SynergyType::ShadowNinja);
    for (int room = 0; room < 2; ++room) {
        arena.Pass(buffs.Data().secondShadowTime + 0.1);
        EXPECT_TRUE(buffs.SecondShadow) << room;
        buffs.PrepareForMapUnload();
        EXPECT_EQ(arena.pools.CountOut(PoolCategory::SecondShadow), 0) << room;
    }
}

TEST_F(ShadowsTest, ADoubleAppearsWithEachBlow) {
    Enemy& foe = Foe(5, 5);
    Bless(SynergyType::Doppelganger);
    buffs.PlayerAttack(foe, false, Direction::Up);
    arena.Pass(0.5);
    EXPECT_EQ(arena.pools.CountOut(PoolCategory::SecondShadow), 1);
    arena.Pass(1);
    EXPECT_EQ(Lost(foe), hero.GetDamage());
    EXPECT_EQ(arena.pools.CountOut(PoolCategory::SecondShadow), 0);
}

TEST_F(ShadowsTest, ASpearFliesThroughThree) {
    const Enemy* row[] = {&Foe(3, 4), &Foe(3, 5), &Foe(3, 6), &Foe(2, 5)};
    hero.Direction(Direction::Up);
    while (arena.pools.CountOut(PoolCategory::JavelinSpear) == 0) buffs.JavelinSpear();  // by chance
    arena.Pass(2);
    const std::vector<float>& rates = buffs.Data().javelinSpearDamageRate;
    for (std::size_t i = 0; i < 3; ++i) EXPECT_EQ(Lost(*row[i]), std::ceil(rates[i] * static_cast<float>(hero.GetDamage())));
    EXPECT_EQ(Lost(*row[3]), 0);
    EXPECT_EQ(arena.pools.CountOut(PoolCategory::JavelinSpear), 0);
}
