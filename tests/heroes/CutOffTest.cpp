#include <random>

#include "Duel.h"
#include "characters/HeroTokens.h"
#include "characters/Hits.h"
#include "characters/PlayerMove.h"
#include "data/AlterTypes.h"

namespace {

// Whatever ends a skill before its time, at whatever moment: afterwards he is as free and as mortal as before.
TEST(Heroes, SurviveWhateverCutsTheirSkillsOff) {
    std::mt19937 random(7);
    auto upTo = [&](double seconds) { return seconds * static_cast<double>(random() % 1000) / 1000; };
    const struct { const char* name; std::function<void(Duel&)> done; } cuts[] = {
        {"stone", [](Duel& duel) { duel.hero->Petrify(0.5f); }},
        {"a blow on the head", [](Duel& duel) { duel.hero->Daze(0.5f); }},
        {"a step", [](Duel& duel) { duel.Strike("Down"); }},
        {"another hero", [](Duel& duel) {
             const PlayerType type = duel.hero->playerType, other = type == PlayerType::Samurai ? PlayerType::Queen : PlayerType::Samurai;
             services.Game->SwitchPlayer(other);
             duel.Wait(0.3);
             services.Game->SwitchPlayer(type);
         }},
        {"a new skin", [](Duel& duel) { services.Progression->InitSkin(*duel.hero); }},
        {"death", [](Duel& duel) {
             Bless(AlterType::Halo);
             duel.hero->FinishOff();
             duel.Wait(4);
         }},
    };
    for (PlayerType type : Kinds<PlayerType>()) {
        Duel duel(type, {"#######", "#.....#", "#..@m.#", "#.....#", "#.....#", "#######"}, {.level = 3});
        Player& hero = *duel.hero;
        for (auto& cut : cuts) {
            SCOPED_TRACE(std::string(Name(type)) + ", " + cut.name);
            duel.walk.Stand(3, 3);
            duel.Press("Right", upTo(hero.GetSkillTime() + 0.4));
            if (random() % 2) duel.Release("Right").Wait(upTo(0.6));
            cut.done(duel);
            duel.Release("Right").Wait(3);
            EXPECT_EQ(Clock::timeScale, 1);
            EXPECT_TRUE(hero.isMoveable && hero.isAttackable && !hero.skillOn && !hero.IsImmotal);

            duel.walk.Stand(3, 3);
            const int lost = duel.Lost(0);
            hero.Accuracy = 100;
            duel.Strike("Right", 2).Wait(0.5);
            if (type != PlayerType::VisionMage) EXPECT_GT(duel.Lost(0), lost) << "he can strike";  // whose blows only mark
            if (type != PlayerType::DarkStalker) EXPECT_FALSE(hero.isHide) << "and is seen";  // he has stood still for long
            const std::string place = duel.walk.Place();
            duel.Strike("Left");
            EXPECT_NE(duel.walk.Place(), place) << "he can step";
            const int life = hero.HP() + hero.Shield();
            Harm(hero, {.damage = 1, .cause = "Test", .guards = 0});
            EXPECT_LT(hero.HP() + hero.Shield(), life) << "he can be hurt";
        }
    }
}

// Some cast as soon as the finger is lifted, and he who falls lifts it.
TEST(Heroes, CastNothingThatTheyChargedAsTheyFell) {
    for (PlayerType type : {PlayerType::Magician, PlayerType::DarkStalker}) {
        for (bool isHole : {false, true}) {
            SCOPED_TRACE(std::string(Name(type)) + (isHole ? " in a hole" : " dead"));
            Duel duel(type, {"######", "#@.m.#", "######"}, {.level = 3});
            duel.hero->Accuracy = 100;
            Bless(AlterType::Halo);
            duel.Press("Right", 1);
            if (isHole) duel.At(1, 1)->tile->TileType = TileType::Empty, duel.hero->Drop();
            else duel.hero->FinishOff();
            duel.Wait(0.3).Release("Right").Wait(4);
            EXPECT_TRUE(duel.hero->ExistHP());
            EXPECT_EQ(duel.Lost(0), 0);
        }
    }
}

// A boss who needs the cell from which they set out pushes them on their way, or its floor breaks.
TEST(Heroes, AreFreeWhereTheyLandWhateverHappensOnTheirWay) {
    for (PlayerType type : {PlayerType::Queen, PlayerType::Samurai, PlayerType::Quby}) {
        for (bool isPushed : {true, false}) {
            SCOPED_TRACE(Name(type));
            Duel duel(type, {"##########", "#........#", "#@.....m.#", "##########"});
            Player& hero = *duel.hero;
            if (hero.tokens) hero.tokens->Count(3);
            duel.Press("Right", hero.GetSkillTime() + 0.1).Release("Right").Wait(0.05);
            if (isPushed) hero.thisPlayerMove->ForceMove(hero.ThisNode->GetUpperNode());
            else hero.Drop();
            duel.Wait(3);
            EXPECT_EQ(hero.ThisObject().Position(), hero.ThisNode->position);
            EXPECT_TRUE(hero.CanAct() && !hero.IsDrop);
        }
    }
}

TEST(Heroes, TakeNoSkillAlongThroughADoor) {
    for (PlayerType type : Kinds<PlayerType>()) {
        SCOPED_TRACE(Name(type));
        Duel duel(type, {"##D##", "#.@.#", "#...#", "#####"}, {.level = 5, .ultimate = 'B'});
        Player& hero = *duel.hero;
        for (float charge : {0.6f, 1.1f}) {        // let go too soon, it is a step
            for (const char* door : {"Up", "Down"}) {
                const Ref<Map> room = services.Grid->curMap;
                duel.Press(door, charge * hero.GetSkillTime()).Release(door).Wait(0.1);
                for (int i = 0; i < 40 && services.Grid->curMap == room; ++i) duel.walk.play->Key(door).Wait(0.1);
                ASSERT_NE(services.Grid->curMap, room) << door;
                duel.Wait(1.5);
                EXPECT_TRUE(hero.isMoveable && hero.isAttackable && !hero.skillOn && !hero.IsImmotal);
                EXPECT_EQ(Clock::timeScale, 1);
                const std::string place = duel.walk.Place();
                duel.Strike(door);                 // away from it
                EXPECT_NE(duel.walk.Place(), place);
            }
        }
    }
}

}  // namespace
