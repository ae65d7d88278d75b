#include "Duel.h"

namespace {

TEST(IceWizard, SwordsCircleWhoKeepsStriking) {
    Duel duel(PlayerType::IceWizard, {"#####", "#...#", "#m@m#", "#...#", "#####"});
    for (int swords : {0, 0, 1, 1, 1, 2, 2, 2, 4, 4}) {
        duel.Strike("Right");
        EXPECT_EQ(duel.hero->Tokens(), swords);
    }
    EXPECT_GT(duel.Lost(0), 0) << "behind him";
    duel.Wait(9);
    EXPECT_EQ(duel.hero->Tokens(), 0);
}

TEST(IceWizard, HidesInIceOnceInEachRoom) {
    Duel duel(PlayerType::IceWizard, {"#####", "#...#", "#m@.#", "#...#", "#####"});
    duel.Cast("Up");
    EXPECT_EQ(duel.hero->Tokens(), 4);
    EXPECT_TRUE(duel.hero->isHide && duel.hero->IsImmotal && !duel.hero->isAttackable);
    duel.Wait(2);
    EXPECT_FALSE(duel.hero->isHide || duel.hero->IsImmotal || duel.hero->Frozen || !duel.hero->isAttackable);
    duel.Wait(8).Cast("Up");
    EXPECT_EQ(duel.hero->Tokens(), 0) << "only once";
    duel.hero->LeaveRoom(true);
    duel.Cast("Up");
    EXPECT_EQ(duel.hero->Tokens(), 4);
}

TEST(IceWizard, IsSafeInHisIceWhateverElseEnds) {
    Duel duel(PlayerType::IceWizard, {"####", "#@.#", "####"});
    duel.Press("Right", duel.hero->GetSkillTime() + 0.1);
    duel.hero->BlinkAll();                     // for a second, as who was just saved
    duel.Release("Right").Wait(1.3);
    EXPECT_TRUE(duel.hero->Frozen && duel.hero->IsImmotal);
    duel.Wait(1.5);
    EXPECT_FALSE(duel.hero->Frozen || duel.hero->IsImmotal);
}

TEST(IceWizard, HisUltimatesCallSwordsSoonerOrStrikeHarder) {
    Duel plain(PlayerType::IceWizard, {"#####", "#.@m#", "#####"});
    const int damage = plain.Damage();
    {
        Duel duel(PlayerType::IceWizard, {"#####", "#.@m#", "#####"}, {.ultimate = 'A'});
        EXPECT_EQ(duel.Strike("Right").hero->Tokens(), 1);
        EXPECT_EQ(duel.Damage(), damage);
    }
    {
        Duel duel(PlayerType::IceWizard, {"#####", "#.@m#", "#####"}, {.ultimate = 'B'});
        EXPECT_EQ(duel.Strike("Right").hero->Tokens(), 0);
        EXPECT_GT(duel.Damage(), damage);
    }
}

}  // namespace
