#include "Duel.h"
#include "characters/Hits.h"
#include "ui/OfferPlate.h"
#include "ui/UIManager.h"

namespace {

TEST(Queen, DashesThroughALineOfFoesForAPetal) {
    Duel duel(PlayerType::Queen, {"#########", "#@m.m..m#", "#.......#", "#########"});
    EXPECT_EQ(duel.hero->Tokens(), 3);
    duel.Cast("Right");
    EXPECT_EQ(duel.walk.Place(), "6 2") << "before the last one, behind whom is a wall";
    for (std::size_t i : {0, 1, 2}) EXPECT_EQ(duel.Lost(i), 3 * duel.Damage()) << i;
    EXPECT_EQ(duel.hero->Tokens(), 2);
    EXPECT_EQ(duel.At(1, 2)->tile->ActiveCharacter(), nullptr);
    Harm(*duel.hero, {.damage = 1, .cause = "Trap", .guards = 0});
    EXPECT_EQ(duel.hero->Tokens(), 3) << "who survives a hit gets one back";
    duel.foes[1]->SetHP(1);
    duel.Cast("Left");
    EXPECT_EQ(duel.hero->Tokens(), 3) << "so does a kill";
}

TEST(Queen, StrikesPlainlyRightAfterADash) {
    Duel duel(PlayerType::Queen, {"#########", "#@..m...#", "#########"});
    duel.foes[0]->isBoss = true;
    duel.Press("Right", duel.hero->GetSkillTime() + 0.1).Release("Right").Wait(0.12);
    ASSERT_EQ(duel.Lost(0), 3 * duel.Damage());
    duel.walk.play->Key("Right").Wait(0.15);
    EXPECT_EQ(duel.Lost(0), 4 * duel.Damage()) << "at once, and no second skill";
    duel.Wait(0.5);
    EXPECT_EQ(duel.Lost(0), 4 * duel.Damage());
}

TEST(Queen, StopsBeforeABossAndStrikesIt) {
    Duel duel(PlayerType::Queen, {"#########", "#@m..m..#", "#########"});
    duel.foes[1]->isBoss = true;
    duel.Cast("Right");
    EXPECT_EQ(duel.walk.Place(), "4 1");
    EXPECT_EQ(duel.Lost(1), 3 * duel.Damage());
    duel.Cast("Right");
    EXPECT_EQ(duel.walk.Place(), "4 1");
    EXPECT_EQ(duel.Lost(1), 6 * duel.Damage()) << "also without a way to dash";
}

TEST(Queen, LeavesABreakingFloorBehind) {
    for (bool breaksAhead : {false, true}) {
        Duel duel(PlayerType::Queen, {"##########", "#@.......#", "##########"});
        duel.Press("Right", duel.hero->GetSkillTime() + 0.1).Release("Right").Wait(0.04);
        if (breaksAhead) duel.At(8, 1)->tile->TileType = duel.At(7, 1)->tile->TileType = TileType::Empty;
        else duel.hero->Drop();
        duel.Wait(3);
        EXPECT_EQ(duel.walk.Place(), breaksAhead ? "6 1" : "8 1");
        EXPECT_FALSE(duel.hero->IsDrop || duel.hero->skillOn);
    }
}

TEST(Queen, ReadsOfTheAltarThatSheDashesTo) {
    Duel duel(PlayerType::Queen, {"#########", "#@.....A#", "#########"});
    const Object& plate = services.Ui->Get<OfferPlate>().ThisObject();
    duel.Cast("Right");
    EXPECT_TRUE(plate.IsActive());
    duel.Cast("Left").Wait(1);
    EXPECT_FALSE(plate.IsActive());
}

TEST(Queen, HerUltimatesGrowPetalsOrLetHerShadowStrikeTwice) {
    for (char ultimate : {' ', 'A'}) {
        Duel duel(PlayerType::Queen, {"#####", "#@..#", "#####"}, {.ultimate = ultimate});
        duel.Cast("Right").Wait(5);
        EXPECT_EQ(duel.hero->Tokens(), ultimate == 'A' ? 3 : 2);
    }
    for (char ultimate : {' ', 'B'}) {
        Duel duel(PlayerType::Queen, {"######", "#@m..#", "#..m.#", "######"}, {.level = 5, .ultimate = ultimate});
        duel.Strike("Right", 25).Wait(2);
        EXPECT_GT(duel.Lost(0), 25 * duel.Damage()) << "slashes and shadows";
        EXPECT_EQ(duel.Lost(1) > 0, ultimate == 'B') << "the second time it strikes another one";
    }
}

}  // namespace
