#include "Duel.h"

namespace {

TEST(LightningMage, SpendsChargesOnABoltThroughTheLine) {
    Duel duel(PlayerType::LightningMage, {"########", "#..m...#", "#.@m.m.#", "#......#", "########"});
    duel.Wait(2.1);
    EXPECT_EQ(duel.hero->Tokens(), 2);
    duel.Strike("Right");
    EXPECT_EQ(duel.Lost(0), 0) << "beside the line";
    EXPECT_EQ(duel.Lost(1), 2 * duel.Damage());
    EXPECT_EQ(duel.Lost(2), 2 * duel.Damage()) << "behind the first one";
    EXPECT_EQ(duel.hero->Tokens(), 0);
    duel.Strike("Right");
    EXPECT_EQ(duel.Lost(1), 3 * duel.Damage()) << "a plain blow";
    EXPECT_EQ(duel.Lost(2), 2 * duel.Damage());
}

TEST(LightningMage, StrikesWhoFillsTwoCellsOnBoth) {
    Duel duel(PlayerType::LightningMage, {"######", "#.m..#", "#..@.#", "#....#", "######"});
    duel.At(3, 3)->tile->TryOccupy(*duel.foes[0]);  // as a hand of the abyss's eye
    duel.Wait(1.1).Strike("Up");
    EXPECT_EQ(duel.hero->Tokens(), 0);
    EXPECT_EQ(duel.Lost(0), 2 * duel.Damage());
}

TEST(LightningMage, StrikesAGhostBeforeHim) {
    Duel duel(PlayerType::LightningMage, {"######", "#.@mm#", "######"});
    for (std::size_t ghost : {0, 1}) {
        duel.MakeGhost(ghost);
        duel.foes[ghost]->ShieldRate = 0;
    }
    duel.Wait(1.1).Strike("Right");
    EXPECT_EQ(duel.Lost(0), 2 * duel.Damage());
    EXPECT_EQ(duel.Lost(1), 0) << "but none behind";
}

TEST(LightningMage, ReleasesAllChargesAtOnce) {
    for (char ultimate : {' ', 'A', 'B'}) {
        SCOPED_TRACE(ultimate);
        Duel duel(PlayerType::LightningMage, {"#######", "#m...m#", "#.....#", "#m.@..#", "#.....#", "#.....#", "#######"}, {.ultimate = ultimate});
        const int damage = duel.Damage();
        duel.Wait(4.1).Cast("Down");
        EXPECT_EQ(duel.Lost(0), 2 * 4 * damage);
        EXPECT_EQ(duel.Lost(1), 2 * 4 * damage);
        EXPECT_EQ(duel.Lost(2), ultimate == 'B' ? 2 * 4 * damage : 0) << "along his row";
        EXPECT_EQ(duel.hero->Tokens(), 0);
        EXPECT_GT(duel.Damage(), damage) << "he glows with it";
        duel.Wait(4);
        EXPECT_EQ(duel.Damage(), damage);
        duel.Wait(5).Strike("Left", 2);  // a step, and a blow
        EXPECT_EQ(duel.Lost(2), (ultimate == 'A' ? 5 : 2) * damage + (ultimate == 'B' ? 8 * damage : 0)) << "one ultimate spends itself on a single bolt";
    }
}

}  // namespace
