#include "Duel.h"
#include "characters/SwipeDetector.h"

namespace {

// ---- Magician: the longer the charge, the greater the spell ----

const std::vector<std::string> hall = {"#########", "#.....m.#", "#@..m.m.#", "#.....m.#", "#########"};

TEST(Magician, HisBlowsReachThoseBesideHim) {
    for (auto [level, ultimate, more] : {std::tuple{0, ' ', 1}, {4, ' ', 2}, {0, 'A', 3}}) {
        Duel duel(PlayerType::Magician, {"#####", "#.m.#", "#m@m#", "#.m.#", "#####"}, {.level = level, .ultimate = ultimate});
        duel.Strike("Up");
        int struck = 0;
        for (std::size_t foe = 0; foe < 4; ++foe) struck += duel.Lost(foe) == duel.Damage();
        EXPECT_EQ(struck, 1 + more);
        EXPECT_EQ(duel.Lost(0), duel.Damage());
    }
}

TEST(Magician, AFireballSplitsWhereItHits) {
    Duel duel(PlayerType::Magician, {"#######", "#...m.#", "#@..m.#", "#...m.#", "#######"});
    duel.Cast("Right").Wait(1);
    const int ball = static_cast<int>(std::ceil(duel.hero->skillDamageRate * static_cast<float>(duel.Damage())));
    for (std::size_t foe : {0, 1, 2}) EXPECT_EQ(duel.Lost(foe), ball) << foe;
}

TEST(Magician, TheNextGradeIsAWallOfFlames) {
    Duel duel(PlayerType::Magician, hall, {.level = 3});
    duel.Cast("Right").Wait(2);
    EXPECT_EQ(duel.Lost(1), 4 * duel.Damage()) << "it burns twice";
    EXPECT_EQ(duel.Lost(2), 4 * duel.Damage()) << "through foes";
    EXPECT_EQ(duel.Lost(0), 0) << "straight ahead";
}

TEST(Magician, TheLastOneCallsMeteors) {
    Duel duel(PlayerType::Magician, hall, {.ultimate = 'B'});
    duel.Cast("Right").Wait(2);
    for (std::size_t foe : {0, 1, 2, 3}) EXPECT_EQ(duel.Lost(foe), 5 * duel.Damage()) << foe;
}

TEST(Magician, ACancelledChargeCastsNothingLater) {
    Duel duel(PlayerType::Magician, hall);
    const std::string before = duel.walk.Place();
    duel.Press("Right", 1.2);
    services.Input->CancelInterruptedInput();
    duel.Release("Right").Wait(1).Hold("Up", 0.25).Wait(1);
    for (std::size_t foe : {0, 1, 2, 3}) EXPECT_EQ(duel.Lost(foe), 0);
    EXPECT_NE(duel.walk.Place(), before) << "too short for a spell: a step";
}

// ---- Pirate: the cannonball scars, and a blow at who is scarred calls a shell, which scars again ----

TEST(Pirate, ScarsCallShells) {
    Duel duel(PlayerType::Pirate, {"#######", "#@m..m#", "#######"}, {.level = 2});
    const int damage = duel.Damage();
    duel.Strike("Right");
    EXPECT_EQ(duel.Lost(0), damage) << "no scar yet";
    duel.Cast("Right");
    EXPECT_EQ(duel.Lost(0), damage + (damage + 1) / 2);
    int lost = duel.Lost(0);
    for (int i = 0; i < 2; ++i) {
        duel.Strike("Right").Wait(1.5);
        EXPECT_EQ(duel.Lost(0) - lost, damage + 2 * damage) << "with the shell";
        lost = duel.Lost(0);
    }
    duel.Strike("Right").Strike("Right");
    EXPECT_EQ(duel.Lost(0) - lost, 2 * damage + 2 * damage) << "one shell a second from the same cell";

    duel.Wait(2);
    duel.foes[0]->SetHP(1);
    duel.MakeGhost(1);
    duel.Strike("Right").Wait(1);
    EXPECT_EQ(duel.Lost(1), 2 * damage) << "the blow killed, so the next one gets it, though he is a ghost";
}

TEST(Pirate, TrainedHisShellsBurst) {
    struct { char ultimate; bool slanting, straight; } cases[] = {{' ', true, false}, {'A', true, true}, {'B', true, true}};
    for (auto& test : cases) {
        SCOPED_TRACE(test.ultimate);
        Duel duel(PlayerType::Pirate, {"######", "#..mm#", "#.@m.#", "#....#", "######"}, {.level = 3, .ultimate = test.ultimate});
        duel.Cast("Right").Strike("Right").Wait(1);
        EXPECT_EQ(duel.Lost(1) > 0, test.slanting);
        EXPECT_EQ(duel.Lost(0) > 0, test.straight);
    }
}

}  // namespace
