#include "Duel.h"
#include "characters/Hits.h"
#include "data/AlterTypes.h"
#include "dungeon/Tile.h"

namespace {

// ---- Thief ----

TEST(Theif, StrikesDoubleFromBehind) {
    struct { char ultimate; float front, back; } cases[] = {{' ', 1, 2}, {'B', 0.3f, 4}};
    for (auto& test : cases) {
        Duel duel(PlayerType::Theif, {"####", "#m.#", "#@.#", "####"}, {.ultimate = test.ultimate});
        const auto damage = static_cast<float>(duel.Damage());
        duel.foes[0]->Direction(Direction::Down);
        duel.Strike("Up");
        EXPECT_EQ(duel.Lost(0), static_cast<int>(std::ceil(test.front * damage)));
        duel.foes[0]->SetHP(Duel::life);
        duel.foes[0]->Direction(Direction::Up);
        duel.Strike("Up");
        EXPECT_EQ(duel.Lost(0), static_cast<int>(test.back * damage));
        EXPECT_EQ(duel.Damage(), static_cast<int>(damage)) << "only while the blow lands";
    }
}

TEST(Theif, HisSkillHidesHimForFiveStepsOrUntilHeStrikes) {
    Duel duel(PlayerType::Theif, {"#######", "#....m#", "#@....#", "#######"}, {.level = 5, .ultimate = 'A'});
    duel.Cast("Up");
    const auto before = duel.walk.Place();
    for (int step = 0; step < 5; ++step) {
        EXPECT_TRUE(duel.hero->isHide) << step;
        duel.Strike(step % 2 ? "Down" : "Up");
    }
    EXPECT_FALSE(duel.hero->isHide) << before << " to " << duel.walk.Place();

    duel.walk.Stand(4, 2);
    duel.Cast("Left");
    EXPECT_TRUE(duel.hero->isHide);
    duel.hero->Petrify(0.1f);
    duel.Wait(0.2);
    EXPECT_LT(duel.hero->thisRenderer->colour.a, 1) << "still hidden, he looks it again";
    duel.foes[0]->Direction(Direction::Left);
    duel.Strike("Right");
    EXPECT_FALSE(duel.hero->isHide);
    EXPECT_TRUE(duel.foes[0]->IsBackAttacked) << "a master marks whom he strikes unseen";
    const int lost = duel.Lost(0);
    duel.Wait(1);
    EXPECT_GT(duel.Lost(0), lost) << "and throws stars while the mark lasts";
}

// ---- Dancer ----

TEST(Dancer, EachBlowThrowsAFanAtTheNextFoeNearby) {
    struct { int level; char ultimate; std::vector<float> rates; } cases[] = {
        {0, ' ', {0.5f, 0, 0}}, {0, 'A', {1, 0, 0}}, {3, ' ', {0.5f, 0.25f, 0}}, {3, 'B', {0.5f, 0.25f, 0.25f}}, {3, 'A', {1, 0, 0}}};
    for (auto& test : cases) {
        SCOPED_TRACE(std::to_string(test.level) + test.ultimate);
        Duel duel(PlayerType::Dancer, {"############", "#@m.mmm....#", "############"}, {.level = test.level, .ultimate = test.ultimate});
        duel.MakeGhost(1);
        const auto damage = static_cast<float>(duel.Damage());
        duel.Strike("Right").Wait(2.5);
        EXPECT_EQ(duel.Lost(0), duel.Damage());
        for (std::size_t i = 0; i < 3; ++i) EXPECT_EQ(duel.Lost(i + 1), static_cast<int>(std::ceil(test.rates[i] * damage))) << i;
    }
}

TEST(Dancer, HerFansLeaveTheDeadAlone) {
    for (float moment : {0.1f, 0.4f}) {
        Duel duel(PlayerType::Dancer, {"#########", "#@m.mm..#", "#########"}, {.level = 3});
        Bless(AlterType::Bigbang);
        duel.walk.play->Key("Right").Wait(0.15 + moment);
        duel.foes[1]->FinishOff();               // the fan is on its way to him
        duel.Wait(2);
        EXPECT_EQ(duel.Lost(2), 0) << "no death counts twice";
    }
}

TEST(Dancer, HerSkillThrowsFansToTheCorners) {
    for (int skin : {0, 1}) {
        Duel duel(PlayerType::Dancer, {"#######", "#..m..#", "#..m..#", "#.@...#", "#..m..#", "#######"}, {.skin = skin});
        duel.Cast("Right").Wait(3);
        for (std::size_t foe : {0, 1, 2}) EXPECT_GT(duel.Lost(foe), 0) << foe;
    }
}

// ---- Samurai ----

TEST(Samurai, LeapsToTheNearestFoeAndChangesHisStance) {
    Duel duel(PlayerType::Samurai, {"#########", "#@.....m#", "#......m#", "#########"}, {.level = 3});
    duel.MakeGhost(1);
    const int damage = duel.Damage();
    const int whole = duel.hero->HP();
    duel.Press("Up", duel.hero->GetSkillTime() + 0.1).Release("Up").Wait(0.1);
    Harm(*duel.hero, {.damage = 1, .by = duel.foes[0]});
    EXPECT_EQ(duel.hero->HP(), whole) << "nobody strikes whom he can't see";
    duel.Wait(duel.hero->GetAttackDelay() + 0.4);
    EXPECT_EQ(duel.walk.Place(), "6 2");
    const int more = duel.Damage();
    EXPECT_EQ(more, static_cast<int>(std::ceil(1.5f * static_cast<float>(damage)))) << "for 5 s";
    for (std::size_t foe : {0, 1}) EXPECT_EQ(duel.Lost(foe), more) << "all around him";
    duel.Wait(5);
    EXPECT_EQ(duel.Damage(), damage);

    duel.Strike("Right");
    EXPECT_EQ(duel.Lost(0), 2 * more) << "he cuts in two";
    const int hp = duel.hero->HP();
    duel.hero->HP(hp - 2);
    EXPECT_EQ(duel.hero->HP(), hp - 4) << "and doesn't guard himself";

    duel.Cast("Up").Wait(5);
    const int lost = duel.Lost(0), beside = duel.Lost(1);
    duel.walk.play->Key("Right").Wait(0.4);
    EXPECT_EQ(duel.Lost(0), lost + damage);
    EXPECT_EQ(duel.Lost(1), beside + damage) << "his cut is wider than he";
    duel.hero->HP(hp - 5);
    EXPECT_EQ(duel.hero->HP(), hp - 5);
}

TEST(Samurai, NeverLeapsToWhereHisFoeShutsHimIn) {
    for (PlayerType leaper : {PlayerType::Samurai, PlayerType::Quby}) {
        Duel duel(leaper, {"#######", "###.###", "###m###", "#.....#", "#@....#", "#######"}, {.ultimate = 'A'});
        duel.Cast("Right");
        EXPECT_EQ(duel.walk.Place(), "3 2") << Name(leaper);
    }
}

TEST(Samurai, NothingHurtsHimWhileHeDrawsToCutInTwo) {
    for (char ultimate : {' ', 'A'}) {
        Duel duel(PlayerType::Samurai, {"######", "#@.m.#", "######"}, {.ultimate = ultimate});
        duel.Cast("Right");
        const int hp = duel.hero->HP();
        duel.walk.play->Key("Right").Wait(0.05);
        duel.hero->HP(hp - 1);
        EXPECT_EQ(duel.hero->HP(), ultimate == 'A' ? hp - 2 : hp);
        duel.Wait(1);
        duel.hero->SetHP(hp);
        duel.hero->HP(hp - 1);
        EXPECT_EQ(duel.hero->HP(), hp - 2);
    }
}

TEST(Samurai, NothingSlowsAMasterDown) {
    struct { int level; char ultimate; bool isDivide, isQuick; } cases[] = {
        {4, ' ', false, false}, {5, ' ', false, true}, {5, ' ', true, false}, {5, 'A', true, true}};
    for (auto& test : cases) {
        Duel duel(PlayerType::Samurai, {"######", "#@m..#", "######"}, {.level = test.level, .ultimate = test.ultimate});
        if (test.isDivide) duel.Cast("Right");   // he leaps behind the foe
        const double start = Clock::time;
        duel.StrikeInRow(test.isDivide ? "Left" : "Right", 10);
        const double pause = (Clock::time - start) / 10;
        EXPECT_EQ(pause < 0.35, test.isQuick) << test.level << test.ultimate << test.isDivide << ": " << pause << " s";
    }
}

TEST(Samurai, ItIsSaidHeCutsTheWholeRoom) {
    Duel duel(PlayerType::Samurai, {"########", "#@m.m.o#", "########"}, {.ultimate = 'B'});
    duel.Strike("Right");
    for (std::size_t foe : {0, 1}) EXPECT_EQ(duel.Lost(foe), duel.Damage());
    EXPECT_EQ(duel.At(6, 1)->tile->TileTrigger, TileTrigger::Empty) << "the pot, too";
}

}  // namespace
