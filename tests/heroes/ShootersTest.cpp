#include "Duel.h"
#include "data/AlterTypes.h"
#include "data/SynergyTypes.h"
#include "engine/Random.h"
#include "meta/MonsterBookManager.h"
#include "ui/BookPanel.h"
#include "ui/UIManager.h"

namespace {

const std::vector<std::string> range = {"###########", "#.........#", "#@...m..m.#", "#.........#", "###########"};

TEST(Archer, EveryFifthArrowCrossesTheRoomAndStrikesDouble) {
    Duel duel(PlayerType::Archer, range);
    duel.hero->Accuracy = 100;
    duel.Hold("Right", 2.2);  // four arrows, which reach four cells
    const int damage = duel.Damage();
    EXPECT_EQ(duel.Lost(0), 4 * damage);
    EXPECT_EQ(duel.hero->Tokens(), 4);
    duel.foes[0]->ThisObject().SetActive(false);
    duel.Hold("Right", 0.3);
    EXPECT_EQ(duel.Lost(1), 2 * damage) << "seven cells away";
    EXPECT_EQ(duel.hero->Tokens(), 0);
}

TEST(Archer, TrainedHerArrowsFanOutPierceAndBurst) {
    {
        Duel duel(PlayerType::Archer, {"#######", "#...m.#", "#....m#", "#.@..m#", "#....m#", "#...m.#", "#######"}, {.level = 3, .ultimate = 'A'});
        duel.hero->Accuracy = 100;
        duel.hero->AttackDistance = 1;
        for (const auto& foe : duel.foes) foe->ShieldRate = 0;
        duel.Hold("Right", 2.2);  // the fourth, with one to each side
        for (std::size_t foe : {0, 2, 4}) EXPECT_EQ(duel.Lost(foe), 2 * duel.Damage()) << foe;
        EXPECT_EQ(duel.Lost(1), 0);
    }
    {
        Duel duel(PlayerType::Archer, {"########", "#..mm..#", "#@.m...#", "########"}, {.level = 5});
        duel.hero->Accuracy = 100;
        duel.hero->AttackDistance = 1;
        duel.Hold("Right", 1.4);  // the third bursts where it hits
        EXPECT_EQ(duel.Lost(2), 2 * duel.Damage());
        EXPECT_GT(duel.Lost(0), 0);
        EXPECT_GT(duel.Lost(1), 0);
    }
    Duel duel(PlayerType::Archer, {"#######", "#@mmm.#", "#######"}, {.ultimate = 'B'});
    duel.hero->Accuracy = 100;
    duel.Hold("Right", 2.2);
    EXPECT_EQ(duel.Lost(0), 4 * duel.Damage());
    EXPECT_GT(duel.Lost(1), 0);
}

// He turns to them wherever they stand, so a shield that stopped all of it would leave them nothing to do from afar.
TEST(Shooters, GetHalfOfAShotPastAKnightsShield) {
    for (PlayerType type : {PlayerType::Archer, PlayerType::Gunner, PlayerType::DarkStalker}) {
        Duel duel(type, {"#######", "#@..m.#", "#######"});
        Enemy& knight = *duel.foes[0];
        knight.ThisObject().name = "DarkKnight";
        knight.ShieldRate = 0;
        knight.Direction(Direction::Left);
        duel.hero->Accuracy = 100;
        duel.Hold("Right", 0.3);
        EXPECT_EQ(duel.Lost(0), type == PlayerType::DarkStalker ? 0 : (duel.Damage() + 1) / 2) << Name(type);
    }
}

TEST(Shooters, AreStoppedByTheFirstBlockOfWhoStandsBeside) {
    for (PlayerType type : {PlayerType::Archer, PlayerType::Gunner, PlayerType::DarkStalker}) {
        Duel duel(type, {"#####", "#@m.#", "#####"});
        duel.hero->Accuracy = 100;
        duel.foes[0]->ShieldRate = 0;
        duel.foes[0]->FirstBlock = true;
        duel.Strike("Right");
        EXPECT_EQ(duel.Lost(0), 0) << Name(type);
        duel.Strike("Right");
        EXPECT_EQ(duel.Lost(0), duel.Damage()) << Name(type);
    }
}

TEST(Shooters, AreInAFrenzyWithTheFirstShot) {
    for (PlayerType type : {PlayerType::Archer, PlayerType::Gunner, PlayerType::DarkStalker}) {
        Duel duel(type, {"#####", "#@m.#", "#####"});
        duel.hero->Accuracy = 100;
        duel.foes[0]->ShieldRate = 0;
        Bless(AlterType::FrenzyOrb);
        const int first = duel.Wait(0.1).Strike("Right").Lost(0);
        EXPECT_GT(first, 2 * duel.Damage()) << Name(type);
        EXPECT_EQ(duel.Strike("Right").Lost(0) - first, duel.Damage()) << Name(type);
    }
}

TEST(Shooters, SweepTheFireSwordAlsoFromAfar) {
    for (PlayerType type : {PlayerType::Archer, PlayerType::Gunner, PlayerType::DarkStalker}) {
        Duel duel(type, range);
        Bless(SynergyType::FireSword);
        for (int tries = 30; tries > 0 && !duel.foes[0]->Fire; --tries) duel.Hold("Right", 0.5);
        EXPECT_TRUE(duel.foes[0]->Fire) << Name(type);
    }
}

TEST(Shooters, DoNotShootWhileTheyFall) {
    Duel duel(PlayerType::Archer, {"########", "#@.....#", "#......#", "########"});
    duel.Press("Right", 0.5);
    const int shots = duel.hero->Tokens();
    duel.At(1, 2)->tile->TileType = TileType::Empty;
    duel.hero->Drop();
    duel.Wait(0.9);
    EXPECT_TRUE(duel.hero->IsDrop);
    EXPECT_EQ(duel.hero->Tokens(), shots);
    duel.Wait(1).Release("Right");
    EXPECT_GT(duel.hero->Tokens(), shots) << "the key is still down";
}

// Who lets a skill go and holds another way at once.
TEST(Casters, StrikeWhomTheyMeantThoughTheyChargeAgain) {
    for (PlayerType type : {PlayerType::Magician, PlayerType::Pirate, PlayerType::DarkStalker}) {
        SCOPED_TRACE(Name(type));
        int lost[2] = {};
        for (double next : {0.0, 0.4}) {
            Duel duel(type, {"#####", "#...#", "#@m.#", "#...#", "#####"});
            duel.hero->Accuracy = 100;
            duel.Press("Right", 2.1).Release("Right").Wait(next).Press("Up", 0.7);
            EXPECT_EQ(duel.hero->Direction(), Direction::Up);
            lost[next > 0] = duel.Lost(0);
            duel.Release("Up");
        }
        EXPECT_GT(lost[0], 0);
        EXPECT_EQ(lost[0], lost[1]);
    }
}

TEST(Gunner, FiresEverFasterAndAKillSteadiesHerAim) {
    Duel duel(PlayerType::Gunner, {"########", "#@..m..#", "########"}, {.level = 3, .ultimate = 'A'});
    const int damage = duel.Damage();
    const float delay = duel.hero->GetAttackDelay();
    duel.Press("Right", 4);
    EXPECT_LT(duel.hero->GetAttackDelay(), 0.75f * delay);
    EXPECT_EQ(duel.Damage(), static_cast<int>(std::ceil(1.2f * static_cast<float>(damage)))) << "a whole streak";
    duel.Release("Right").Wait(1);
    EXPECT_FLOAT_EQ(duel.hero->GetAttackDelay(), delay);
    EXPECT_EQ(duel.Damage(), damage);

    const Ref<Object> aim = duel.hero->ThisObject().Child("standing/aimBuffParticle");
    EXPECT_FALSE(aim->IsActive());
    duel.foes[0]->SetHP(1);
    duel.Hold("Right", 0.4);
    EXPECT_TRUE(aim->IsActive());
    duel.Wait(3);
    EXPECT_FALSE(aim->IsActive()) << "3 s at this level";
}

TEST(Gunner, AimingSheStrikesHarder) {
    Duel duel(PlayerType::Gunner, {"######", "#@.m.#", "######"}, {.level = 5, .ultimate = 'B'});
    duel.hero->AttackDamage = 10;
    duel.foes[0]->SetHP(1);
    duel.Hold("Right", 0.6);
    EXPECT_EQ(duel.Damage(), 11);
    duel.Wait(5);
    EXPECT_EQ(duel.Damage(), 10);
}

TEST(DarkStalker, EachSecondOfChargeAddsHisDamageOnceMore) {
    struct { char ultimate; double seconds; int times; } cases[] = {{' ', 2.9, 3}, {' ', 7, 6}, {'A', 2.9, 5}, {'B', 7.2, 8}};
    for (auto& test : cases) {
        SCOPED_TRACE(test.seconds);
        Duel duel(PlayerType::DarkStalker, {"########", "#@.m..m#", "########"}, {.ultimate = test.ultimate});
        duel.hero->Accuracy = 100;
        const int damage = duel.Damage();
        duel.Press("Right", test.seconds);
        EXPECT_EQ(Clock::timeScale, test.ultimate == 'A' ? 0.5f : 1);
        EXPECT_EQ(duel.hero->Tokens(), test.times - 1);
        duel.Release("Right").Wait(1.5);
        for (std::size_t foe : {0, 1}) EXPECT_EQ(duel.Lost(foe), test.times * damage) << "his shots pierce everybody";
        EXPECT_EQ(duel.Damage(), damage);
        EXPECT_EQ(Clock::timeScale, 1);
    }
}

TEST(DarkStalker, ChargesAlsoWhenHisThumbIsDownBeforeHisStepEnds) {
    for (char ultimate : {' ', 'A'}) {
        Duel duel(PlayerType::DarkStalker, {"#########", "#@...m..#", "#########"}, {.ultimate = ultimate});
        duel.hero->Accuracy = 100;
        Play& play = *duel.walk.play;
        const nlohmann::json buttons = play.State()["buttons"];
        const auto right = *std::ranges::find_if(buttons, [](auto& button) { return button["name"] == "SwipeButton_Right"; });
        const int damage = duel.Damage(), x = right["x"], y = right["y"];
        play.Touch(x, y).Drag(x, y, x, y, 1.5).Wait(1.5);
        EXPECT_EQ(duel.walk.Place(), "2 1");
        EXPECT_EQ(duel.Lost(0), (ultimate == 'A' ? 3 : 2) * damage);
    }
}

TEST(DarkStalker, CanPauseOrLookAwayWhileTimeIsSlow) {
    Duel duel(PlayerType::DarkStalker, {"#####", "#@.m#", "#####"}, {.ultimate = 'A'});
    for (void (*stop)() : {+[] { services.Game->OnApplicationFocus(false); }, +[] { services.Game->BackKey(); }, +[] { services.Game->GamePause(); }}) {
        duel.Press("Right", 1);
        EXPECT_EQ(Clock::timeScale, 0.5f);
        stop();
        EXPECT_EQ(Clock::timeScale, 0);
        duel.Wait(0.5);
        services.Game->GamePause();
        duel.Release("Right").Wait(0.5);
    }
    duel.Press("Right", 1);
    services.MonsterBook->OpenMonsterBook();
    EXPECT_EQ(Clock::timeScale, 0);
    duel.Release("Right").Wait(0.5);
    services.Ui->Get<BookPanel>().Close();
    duel.Wait(0.5);
    EXPECT_EQ(Clock::timeScale, 1);
}

TEST(DarkStalker, WhoStandsStillOrKillsIsSeenNoMore) {
    Duel duel(PlayerType::DarkStalker, {"########", "#......#", "#@.m...#", "########"}, {.level = 2});
    duel.hero->Accuracy = 100;
    duel.hero->smokeObject->SetActive(true);
    duel.Wait(3).Strike("Up").Wait(2.5);
    EXPECT_TRUE(duel.hero->isHide) << "a step interrupts the five seconds, no more";
    duel.Strike("Down").Cast("Right");
    EXPECT_FALSE(duel.hero->isHide) << "he has shot";
    duel.foes[0]->SetHP(1);
    duel.Cast("Right");
    EXPECT_TRUE(duel.hero->isHide);
    duel.Wait(4.5);
    EXPECT_FALSE(duel.hero->isHide);
    EXPECT_TRUE(duel.hero->smokeObject->IsActive()) << "who is hot stays so";
}

TEST(DarkStalker, TrainedHeSendsAWaveAndLightning) {
    Duel duel(PlayerType::DarkStalker, {"#########", "#m.....m#", "#.@..m..#", "#########"}, {.level = 5});
    duel.hero->Accuracy = 100;
    duel.Press("Right", 1.5).Release("Right").Wait(2);
    const int damage = 2 * duel.Damage();
    EXPECT_EQ(duel.Lost(0), damage / 2) << "the wave, around him";
    EXPECT_EQ(duel.Lost(2), 2 * damage) << "the shot, and the lightning that begins with it";
    EXPECT_GT(duel.Lost(1), 0) << "it leaps on";
}

}  // namespace
