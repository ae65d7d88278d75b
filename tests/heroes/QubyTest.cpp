#include "Duel.h"
#include "characters/HeroTokens.h"
#include "dungeon/Door.h"

namespace {

TEST(Quby, StrikesThreeInARowAndLeapsForACube) {
    Duel duel(PlayerType::Quby, {"##########", "#..m.....#", "#.@m...m.#", "#..m.....#", "##########"});
    duel.Cast("Right");
    EXPECT_EQ(duel.walk.Place(), "2 2") << "he has no cube yet";
    duel.Strike("Right");
    for (std::size_t i : {0, 1, 3}) EXPECT_EQ(duel.Lost(i), duel.Damage()) << i;
    EXPECT_EQ(duel.Lost(2), 0);
    duel.foes[1]->SetHP(1);
    duel.foes[0]->SetHP(1);
    duel.Strike("Right").Wait(1);
    EXPECT_EQ(duel.hero->Tokens(), 1) << "for the one he aimed at";
    duel.Cast("Right");
    EXPECT_EQ(duel.hero->Tokens(), 0);
    EXPECT_EQ(duel.walk.Place(), "7 3") << "above the farthest";
    EXPECT_FALSE(duel.hero->IsImmotal || duel.hero->skillOn);
}

TEST(Quby, LeapsToABronzeDoor) {
    Duel duel(PlayerType::Quby, {"###D###", "#.....#", "#.....#", "#.@m..#", "####E##"});
    duel.foes[0]->SetHP(1);
    duel.Strike("Right").Wait(1).Cast("Up");
    EXPECT_EQ(duel.walk.Place(), "3 3") << "not to the one that he came in by";
}

TEST(Quby, DoesNotLeapToADoorBehindABoss) {
    Duel duel(PlayerType::Quby, {"###D###", "###.###", "###m###", "#.....#", "#@....#", "#######"});
    duel.foes[0]->isBoss = true;
    duel.hero->tokens->Count(1);
    duel.Cast("Up");
    EXPECT_EQ(duel.walk.Place(), "1 1");
}

TEST(Quby, RollsInkAndInksWhomHeStrikes) {
    Duel duel(PlayerType::Quby, {"########", "#.@m..m#", "########"}, {.level = 5});
    duel.Strike("Right", 2);
    EXPECT_TRUE(duel.foes[0]->isInked);
    EXPECT_EQ(duel.Lost(1), 0);
    duel.Strike("Right").Wait(0.5);
    EXPECT_EQ(duel.Lost(1), duel.Damage()) << "each third blow";
}

TEST(Quby, HisUltimatesLeapForNothingOrMakeCubesStrengthenHim) {
    {
        Duel duel(PlayerType::Quby, {"########", "#.@...m#", "########"}, {.ultimate = 'A'});
        duel.Cast("Up");
        EXPECT_EQ(duel.walk.Place(), "5 1");
    }
    {
        Duel duel(PlayerType::Quby, {"########", "#.@m...#", "########"}, {.ultimate = 'B'});
        const int damage = duel.Damage();
        duel.foes[0]->SetHP(1);
        duel.Strike("Right");
        EXPECT_GT(duel.Damage(), damage);
        duel.Wait(20.5);
        EXPECT_EQ(duel.Damage(), damage) << "it withers";
    }
}

}  // namespace
