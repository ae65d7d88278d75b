#include "Duel.h"

namespace {

TEST(VisionMage, BlowsMarkAndTheSkillBurstsAllMarks) {
    struct Case { int blows, factor; } cases[] = {{1, 1}, {2, 3}, {3, 5}};
    for (auto [blows, factor] : cases) {
        Duel duel(PlayerType::VisionMage, {"########", "#.mm...#", "#.@..m.#", "########"});
        Script::Do("heard");
        duel.Strike("Up", blows);
        EXPECT_NE(Script::Do("heard").find("StaffHit"), std::string::npos) << "and is heard to land";
        EXPECT_EQ(duel.Lost(0), 0) << "a blow only marks";
        EXPECT_EQ(duel.foes[0]->visionToken, blows);
        duel.Cast("Right");
        EXPECT_EQ(duel.Lost(0), factor * duel.Damage());
        EXPECT_EQ(duel.Lost(1), factor * duel.Damage()) << "who stands beside him";
        EXPECT_EQ(duel.Lost(2), 0) << "two cells away";
        EXPECT_EQ(duel.foes[0]->visionToken, 0);
    }
}

TEST(VisionMage, HisLevelsAndUltimatesChangeWhatMarksDo) {
    {
        Duel duel(PlayerType::VisionMage, {"######", "#.mm.#", "#.@..#", "######"}, {.level = 5});
        duel.Strike("Up", 3);
        EXPECT_EQ(duel.Lost(0), 5 * duel.Damage()) << "the third one bursts by itself";
    }
    {
        Duel duel(PlayerType::VisionMage, {"######", "#.m..#", "#.@..#", "######"}, {.ultimate = 'A'});
        duel.Strike("Up").Wait(3.5);
        EXPECT_GE(duel.Lost(0), 3 * static_cast<int>(std::ceil(0.3f * static_cast<float>(duel.Damage())))) << "marks hurt";
    }
    {
        Duel duel(PlayerType::VisionMage, {"######", "#.mm.#", "#.@..#", "######"}, {.ultimate = 'B'});
        duel.Strike("Up").Cast("Right");
        EXPECT_EQ(duel.foes[1]->visionToken, 1) << "a burst marks those beside";
    }
}

TEST(VisionMage, SeesBlowsComeWhileHeCharges) {
    Duel duel(PlayerType::VisionMage, {"#####", "#.@.#", "#####"});
    const float rate = duel.hero->GetShieldRate();
    duel.Press("Right", 0.3);
    EXPECT_FLOAT_EQ(duel.hero->GetShieldRate(), rate + 30);
    duel.Release("Right").Wait(0.1);
    EXPECT_FLOAT_EQ(duel.hero->GetShieldRate(), rate);
}

}  // namespace
