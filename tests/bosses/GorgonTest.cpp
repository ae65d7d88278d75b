#include "Duel.h"
#include "data/NPCTypes.h"
#include "enemies/Enemy.h"
#include "engine/Layers.h"
#include "meta/Infomation.h"

namespace {

TEST(GorgonTest, WhoLooksAtHerTurnsToStone) {
    Duel duel("Gorgon");
    Enemy& gorgon = *Camp::Room().enemyList[0];
    Player& hero = Camp::Hero();
    duel.Play(Duel::Stands, 1, 1000);
    const auto gazes = [&] { return duel.play->State()["boss"]["demand"] == "LookAway"; };
    struct Case { int x, y; Direction looks; bool isSaved; };    // from her
    using enum Direction;
    for (auto [x, y, looks, isSaved] : {Case{0, -1, Down, true}, {1, 1, Right, true}, {1, 1, Up, true}, {1, 1, Left, false}, {0, -1, Left, false}}) {
        duel.play->Until(gazes, 15);
        Camp::Stand(gorgon.ThisNode->x + x, gorgon.ThisNode->y + y);
        hero.Direction(looks);
        duel.play->Until([&] { return !gazes(); }).Wait(0.1);
        EXPECT_EQ(hero.Stone, !isSaved) << x << " " << y << " " << Name(looks);
        EXPECT_TRUE(gorgon.Stone);
    }
    EXPECT_EQ(gorgon.ThisObject().Child("Light")->layer, Layers::Number("Eye")) << "it is seen in the dark, also once he was beside her";
    services.Progression->npcEscape[NPCType::BlackSmith] = 0;
    const int before = hero.HP();
    gorgon.FinishOff();                                          // what would have followed ends with her
    duel.play->Wait(3);
    EXPECT_EQ(hero.HP(), before);
    EXPECT_FALSE(hero.Stone);
    EXPECT_EQ(services.Progression->npcEscape[NPCType::BlackSmith], 1);
}

TEST(GorgonTest, SparesWhoReadsHerAndCanBeBeaten) {
    for (auto [gorgon, strength] : {std::pair{"Gorgon", 10}, {"MightyGorgon", 27}}) {  // what a run has gathered by then
        SCOPED_TRACE(gorgon);
        for (int percent : {100, 30}) {        // angry, she has other ways
            Duel duel(gorgon);
            Enemy& herself = *Camp::Room().enemyList[0];
            herself.SetHP(herself.MaxHP * percent / 100);
            EXPECT_LE(duel.Play(Duel::Dodges, 60, 1000).hits[gorgon], 3) << percent;
            EXPECT_EQ(duel.Play(Duel::Stands, 60).lost, 14) << percent;
        }
        Duel duel(gorgon);
        Camp::Hero().AttackDamagePlus = strength;
        EXPECT_TRUE(duel.Play(Duel::Fights, 150, 30).isWon);
    }
}

}  // namespace
