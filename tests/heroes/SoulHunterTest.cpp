#include "Duel.h"
#include "heroes/Player_SoulHunter.h"
#include "heroes/Soul.h"

namespace {

class SoulHunter : public testing::Test {
protected:
    // Kills one that he has struck.
    static void Hunt(Duel& duel, std::size_t foe, const char* way) {
        Enemy& prey = *duel.foes.at(foe);
        Object& mark = Object::Make("Mark", &prey.ThisObject());
        mark.SetActive(false);
        prey.hunterMark = &mark;
        prey.SetHP(1);
        duel.Strike(way).Wait(1.5);
    }
    static void LetThemFight() { services.Grid->curMap->mapIndex = 20; }
};

TEST_F(SoulHunter, MarkedFoesLeaveSoulsThatFightForHim) {
    Duel duel(PlayerType::SoulHunter, {"#######", "#.m...#", "#m@.m.#", "#.....#", "#######"});
    LetThemFight();
    Hunt(duel, 0, "Up");
    EXPECT_EQ(duel.hero->Tokens(), 1);
    duel.Wait(4);
    const int struck = duel.Lost(1) + duel.Lost(2);
    EXPECT_GT(struck, 0);
    EXPECT_EQ(struck % duel.Damage(), 0);
    duel.Wait(20);
    EXPECT_EQ(duel.hero->Tokens(), 0) << "it has lived on its blows";
}

TEST_F(SoulHunter, TheyComeAlongThroughDoorsAndBackToHisFire) {
    Duel duel(PlayerType::SoulHunter, {"###D###", "#..m..#", "#..@..#", "#.....#", "#######"});
    Hunt(duel, 0, "Up");
    const Ref<Map> hall = services.Grid->curMap;
    services.Game->KeepRun();
    duel.Strike("Up", 2).Wait(4);
    ASSERT_NE(services.Grid->curMap, hall);
    ASSERT_EQ(duel.hero->Tokens(), 1);
    const Object& soul = duel.hero.As<Player_SoulHunter>()->souls[0]->ThisObject();
    const auto isBesideHim = [&] { return soul.IsActive() && Distance(soul.Position(), duel.hero->ThisObject().Position()) < 1.1f; };
    EXPECT_TRUE(isBesideHim());
    services.Game->RestoreRun();
    EXPECT_TRUE(isBesideHim());
}

TEST_F(SoulHunter, FeedsThemWithHisBloodOrOneToTheOthers) {
    Duel duel(PlayerType::SoulHunter, {"#######", "#.m...#", "#m@m..#", "#.....#", "#######"});
    const int hp = duel.hero->HP();
    duel.Cast("Down");
    EXPECT_EQ(duel.hero->HP(), hp) << "there are none";
    Hunt(duel, 0, "Up");
    Hunt(duel, 1, "Left");
    EXPECT_EQ(duel.hero->Tokens(), 2);
    duel.Cast("Down");
    EXPECT_EQ(duel.hero->HP(), hp - 1);
    duel.Cast("Right").Wait(1);
    EXPECT_EQ(duel.hero->Tokens(), 1);
    EXPECT_EQ(duel.hero->HP(), hp - 1);
    duel.hero->SetHP(1);
    duel.Press("Down", duel.hero->GetSkillTime() + 0.1);
    EXPECT_FALSE(duel.hero->skillGauge->IsActive()) << "it would cost his last drop, which he is told as soon as he turns";
    duel.Release("Down");
}

TEST_F(SoulHunter, TheLastOneLeavesAnother) {
    struct Case { int level; char ultimate; int left; } cases[] = {{2, ' ', 0}, {3, ' ', 1}, {3, 'A', 3}};
    for (auto& [level, ultimate, left] : cases) {
        Duel duel(PlayerType::SoulHunter, {"#######", "#mmm..#", "#m@m..#", "#mmm..#", "#######"}, {.level = level, .ultimate = ultimate});
        for (auto [foe, way] : {std::pair{1, "Up"}, {3, "Left"}, {4, "Right"}, {6, "Down"}})
            if (duel.hero->Tokens() == 0) Hunt(duel, static_cast<std::size_t>(foe), way);  // one ultimate lets half of them escape
        ASSERT_EQ(duel.hero->Tokens(), 1);
        duel.Cast("Right").Wait(1.5);
        EXPECT_EQ(duel.hero->Tokens(), left) << level << ultimate;
    }
}

TEST_F(SoulHunter, FewSoulsStrikeTwiceAsHardWithAnUltimate) {
    Duel duel(PlayerType::SoulHunter, {"#######", "#.m...#", "#.@.m.#", "#.....#", "#######"}, {.ultimate = 'B'});
    LetThemFight();
    Hunt(duel, 0, "Up");
    duel.Wait(2);
    EXPECT_GT(duel.Lost(1), 0);
    EXPECT_EQ(duel.Lost(1) % (2 * duel.Damage()), 0);
}

}  // namespace
