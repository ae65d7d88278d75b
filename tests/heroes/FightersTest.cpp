#include <fmt/format.h>

#include "Duel.h"
#include "characters/HeroTokens.h"
#include "characters/Hits.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/MonsterTypes.h"
#include "data/SynergyTypes.h"
#include "dungeon/Door.h"
#include "dungeon/Trap_Alter.h"
#include "ui/HudPanel.h"
#include "ui/UIManager.h"
#include "world/ObjectPoolManager.h"

namespace {

using enum PlayerType;

TEST(Fighters, TheDarkSwordManLivesOnHisShield) {
    Duel duel(DarkSwordMan, {"#####", "#.@m#", "#####"}, {.level = 3});
    const int shield = duel.hero->Shield();
    EXPECT_EQ(duel.hero->HP(), 0);
    EXPECT_EQ(shield, duel.hero->Data().shield + 2);
    EXPECT_TRUE(duel.hero->ExistHP());
    duel.hero->KeepRun();
    const Hit hit{.damage = 2, .cause = "Trap", .guards = Guards::Barrior};
    Harm(*duel.hero, hit);
    EXPECT_EQ(duel.hero->Shield(), shield) << "the first hit costs him nothing";
    duel.Wait(2);
    Harm(*duel.hero, hit);
    EXPECT_EQ(duel.hero->Shield(), shield - 2);
    duel.Wait(2);
    duel.hero->RestoreRun();
    duel.hero->StartAfresh(Player::Afresh::AtFire);
    Harm(*duel.hero, hit);
    EXPECT_EQ(duel.hero->Shield(), shield) << "nor does the first after he went back to the fire";
}

TEST(Fighters, TheDarkSwordManSeesWhatIsLeftOfHisShield) {
    Duel duel(DarkSwordMan, {"#####", "#.@m#", "#####"});
    auto told = [] { return services.Ui->Hud().heartText->text; };
    auto left = [&] { return fmt::format("0/0({})", duel.hero->Shield()); };
    services.Buffs->ActivateSynergy(SynergyType::MirrorShield);
    EXPECT_EQ(told(), left()) << "once he has paid with it";
    services.Buffs->ActivateSynergy(SynergyType::InsurancePolicy);
    duel.hero->FinishOff();
    EXPECT_EQ(told(), left()) << "once he was saved";
    Bless(AlterType::Halo);
    duel.hero->FinishOff();
    duel.Wait(4);
    EXPECT_EQ(told(), left()) << "once he has got up";
}

TEST(Fighters, TheDwarfsLightningLeapsFromWhatHeSmashes) {
    Duel duel(Dwarf, {"########", "#.@omm.#", "#....mm#", "#m.....#", "########"});
    duel.Cast("Right").Wait(1);
    EXPECT_EQ(duel.At(3, 3)->tile->TileTrigger, TileTrigger::Empty);
    for (std::size_t i = 0; i < 4; ++i) EXPECT_EQ(duel.Lost(i), duel.Damage()) << i;
    EXPECT_EQ(duel.Lost(4), 0) << "it strikes four";
}

TEST(Fighters, NoGuardStopsATrainedDwarf) {
    for (int level : {2, 3}) {
        Duel duel(Dwarf, {"#####", "#.@m#", "#####"}, {.level = level});
        duel.foes[0]->ShieldRate = 100;
        duel.Strike("Right", 2);
        EXPECT_EQ(duel.Lost(0) == 2 * duel.Damage(), level == 3);
    }
}

TEST(Fighters, TheGhoulGetsUpAgain) {
    for (int level : {0, 3}) {
        Duel duel(Ghoul, {"#####", "#.@m#", "#####"}, {.level = level});
        const int lives = level == 3 ? 2 : 1;
        for (int falls = 0; falls <= lives; ++falls) {
            duel.hero->SetShield(0), duel.hero->SetHP(0), duel.hero->HPReduce();
            duel.Wait(falls < lives ? 2.5 : 0.5);
            EXPECT_EQ(duel.hero->ExistHP(), falls < lives) << "level " << level << ", fall " << falls;
        }
    }
}

TEST(Fighters, TheKeyMasterWalksPastAFight) {
    Duel duel(KeyMaster, {"##D##", "#.@m#", "#####"});
    const auto door = duel.At(2, 2)->tile->Trigger<Door>();
    duel.Wait(1);
    EXPECT_FALSE(door->isUnLock);
    duel.Cast("Up").Wait(1);
    EXPECT_TRUE(door->isUnLock);
    EXPECT_TRUE(duel.foes[0]->ExistHP());
}

TEST(Fighters, WoundsMakeTheBerserkerStrong) {
    Duel duel(Berserker, {"#######", "#m..m.#", "#...mm#", "#.@mmm#", "#....m#", "#######"});
    const int unhurt = duel.Damage();
    duel.hero->SetHP(9);
    EXPECT_EQ(duel.Damage(), std::ceil(1.5 * unhurt));
    duel.MakeGhost(4);                           // before her
    duel.Cast("Right");
    EXPECT_EQ(duel.hero->HP(), 8);
    int struck = 0;
    for (auto& foe : duel.foes) {
        const bool isInCross = foe->ThisNode->x == 3 || foe->ThisNode->y == 2;
        EXPECT_EQ(Duel::life - foe->HP(), isInCross ? 3 * duel.Damage() : 0) << foe->ThisNode->x << " " << foe->ThisNode->y;
        struck += isInCross;
    }
    EXPECT_EQ(struck, 3);
    for (int i = 0; i < 5; ++i) {
        duel.Place(3, 1).SetHP(1);
        duel.Cast("Right").Wait(2);
    }
    EXPECT_EQ(duel.hero->HP(), 4) << "five kills give one back";
}

TEST(Fighters, DynamiteSparesNobodyFromASkillThatStrikesMany) {
    for (PlayerType type : {Berserker, Samurai, Queen}) {
        int lost[2][4];
        for (bool explodes : {false, true}) {
            Duel duel(type, {"######", "#.m..#", "#@mm.#", "#.m..#", "######"});
            if (explodes) Bless(AlterType::Dynamite);
            duel.Cast("Right");
            for (std::size_t foe : {0, 1, 2, 3}) lost[explodes][foe] = duel.Lost(foe);
        }
        for (int foe : {0, 1, 2, 3}) EXPECT_GE(lost[true][foe], lost[false][foe]) << Name(type) << " " << foe;
        EXPECT_GT(lost[false][1], 0);
    }
}

TEST(Fighters, EachStepOfAGrownPoorManBursts) {
    for (int level : {4, 5}) {
        Duel duel(Poor, {"######", "#m...#", "#..@.#", "######"}, {.level = level});
        duel.walk.Key("Left").Steps(1.5);
        EXPECT_EQ(duel.Lost(0) > 0, level == 5);
        EXPECT_FALSE(duel.hero->AcceptsBlessing());
    }
    Duel duel(Poor, {"###", "#@#", "###"}, {.ultimate = 'A'});
    for (bool takes : {false, false, true, false}) EXPECT_EQ(duel.hero->AcceptsBlessing(), takes);
    duel.hero->KeepRun();
    duel.hero->AcceptsBlessing();
    duel.hero->RestoreRun();
    for (bool takes : {false, true}) EXPECT_EQ(duel.hero->AcceptsBlessing(), takes) << "back at the fire, he knows what he has given up there";
}

TEST(Fighters, AUsedAltarBurnsAgainForTheShaman) {
    Duel duel(Shaman, {"#####", "#.A.#", "#.@.#", "#####"}, {.ultimate = 'B'});
    const auto altar = duel.At(2, 2)->tile->Trigger<Trap_Alter>();
    ASSERT_TRUE(altar);
    altar->AlterIconBlind();
    ASSERT_TRUE(altar->IsOff);
    duel.Cast("Up");
    EXPECT_FALSE(altar->IsOff);
}

// ---- The monk, the reaper, the sylph and the blood mage ----

TEST(Fighters, TheMonksThirdBlowInRhythmFells) {
    Duel duel(Monk, {"#####", "#.@m#", "#####"});
    duel.StrikeInRow("Right", 2);
    EXPECT_EQ(duel.Lost(0), 2 * duel.hero->AttackDamage);
    duel.Strike("Right");
    EXPECT_FALSE(duel.foes[0] && duel.foes[0]->ExistHP());

    duel.Wait(1).Place(3, 1);
    duel.StrikeInRow("Right", 2).Wait(1.5).Strike("Right");
    EXPECT_EQ(duel.Lost(1), 3 * duel.hero->AttackDamage) << "too late, it is the first one again";
}

// A boss falls to no third blow, also where he comes as one of many.
TEST(Fighters, TheMonkFellsNoBoss) {
    for (SpawnEnemyBossType boss : Kinds<SpawnEnemyBossType>()) {
        Duel duel(Monk, {"#######", "#.....#", "#..@..#", "#.....#", "#######"});
        const Ref<Enemy> foe = PartOf<Enemy>(services.ObjectPools->PopFromPoolEnemyBoss(boss, {4, 2}, &services.Grid->curMap->ThisObject()));
        foe->Stun = true, foe->ShieldRate = 0;
        foe->SetShield(0), foe->SetHP(100);
        duel.StrikeInRow("Right", 3);
        EXPECT_EQ(foe->HP(), 100 - 5 * duel.hero->AttackDamage) << Name(boss);
    }
}

TEST(Fighters, TheMonkGivesBackTwentyfoldWhatHeBlocked) {
    Duel duel(Monk, {"#####", "#.@m#", "#####"});
    const int hp = duel.hero->HP();
    auto blow = [&] { Harm(*duel.hero, {.damage = 2, .by = duel.foes[0]}); };
    EXPECT_EQ(Script::Do("press Right"), "ok");
    duel.Wait(duel.hero->GetSkillTime() + 0.15);
    blow();
    EXPECT_EQ(duel.hero->HP(), hp);
    duel.Wait(0.1);
    EXPECT_EQ(Script::Do("release Right"), "ok");
    duel.Wait(1);
    EXPECT_EQ(duel.Lost(0), 40);
    blow();
    EXPECT_LT(duel.hero->HP(), hp) << "the guard is down";

    duel.Wait(1);
    const int left = duel.hero->HP();
    duel.Press("Right", duel.hero->GetSkillTime() + 1.2);
    blow();
    EXPECT_LT(duel.hero->HP(), left) << "it is up for a second, however long he holds it";
}

TEST(Fighters, TheReaperSpendsHisSpiritsOnTheWholeRoom) {
    Duel duel(Reaper, {"#######", "#.@m..#", "#....m#", "#m....#", "#######"}, {.level = 3, .ultimate = 'A'});
    duel.Cast("Left");
    EXPECT_EQ(duel.Lost(1), 0) << "he has none";
    for (int kills = 0; kills < 20 && duel.hero->Tokens() < 5; ++kills) {
        duel.foes[0]->SetHP(1);
        duel.Strike("Right").Wait(1);
        duel.foes[0] = &duel.Place(3, 3);
        duel.foes.pop_back();
    }
    ASSERT_EQ(duel.hero->Tokens(), 5);
    duel.Cast("Up");
    for (std::size_t i = 0; i < 3; ++i) EXPECT_EQ(duel.Lost(i), std::ceil(2.5 * duel.Damage())) << i;
    EXPECT_EQ(duel.hero->Tokens(), 2) << "he keeps half";
}

TEST(Fighters, TheSylphWinsWindAndSendsIt) {
    Duel duel(Sylph, {"########", "#..m...#", "#..#...#", "#..@m.m#", "#......#", "#..m...#", "########"});
    duel.Cast("Up");
    EXPECT_EQ(duel.Lost(3), 0) << "without a breath there is no gust";
    duel.Strike("Right", 5);
    EXPECT_EQ(duel.hero->Tokens(), 1);
    const int before = duel.Lost(1);
    duel.Cast("Up");
    const int gust = static_cast<int>(std::ceil(duel.hero->skillDamageRate * static_cast<float>(duel.Damage())));
    EXPECT_EQ(duel.Lost(0), 0) << "a wall stops it";
    EXPECT_EQ(duel.Lost(1) - before, gust);
    EXPECT_EQ(duel.Lost(2), gust);
    EXPECT_EQ(duel.Lost(3), gust);
    EXPECT_EQ(duel.hero->Tokens(), 0);
}

TEST(Fighters, TheBloodMagePaysForTheWholeRoom) {
    for (char ultimate : {' ', 'A'}) {
        Duel duel(BloodMage, {"#######", "#.@m..#", "#....m#", "#m....#", "#######"}, {.ultimate = ultimate});
            const int hp = duel.hero->HP();
        duel.foes[1]->SetHP(Duel::life + 1);
        duel.Cast("Left");
        EXPECT_EQ(duel.hero->HP(), hp - 1);
        for (std::size_t i : {0u, 2u}) EXPECT_EQ(duel.Lost(i), ultimate == 'A' ? 0 : 2 * duel.Damage());
        EXPECT_EQ(duel.Lost(1) + 1, (ultimate == 'A' ? 5 : 2) * duel.Damage());
        duel.hero->SetHP(1);
        duel.Cast("Left");
        EXPECT_EQ(duel.hero->HP(), 1) << "her last drop stays hers";
    }
}

// ---- What their ultimates change ----

TEST(Fighters, TheGhoulsUltimatesRaiseHimWholeOrStronger) {
    for (char ultimate : {'A', 'B'}) {
        Duel duel(Ghoul, {"###", "#@#", "###"}, {.ultimate = ultimate});
        const int damage = duel.Damage();
        duel.hero->SetHP(0), duel.hero->HPReduce();
        duel.Wait(2.5);
        EXPECT_EQ(duel.hero->HP(), ultimate == 'A' ? duel.hero->GetMaxHP() : 2);
        EXPECT_EQ(duel.Damage(), ultimate == 'A' ? damage : std::ceil(1.2 * damage));
    }
}

TEST(Fighters, TheKeyMastersUltimatesCountHisKills) {
    for (char ultimate : {'A', 'B'}) {
        Duel duel(KeyMaster, {"#####", "#@m.#", "#####"}, {.ultimate = ultimate});
        const int plain = duel.hero->Data().attackDamage + (ultimate == 'B' ? 50 : 0);
        duel.hero->LeaveRoom(true);
        EXPECT_EQ(duel.Damage(), plain + (ultimate == 'A')) << "he spared them";
        duel.foes[0]->SetHP(1);
        duel.Strike("Right");
        duel.hero->LeaveRoom(true);
        EXPECT_EQ(duel.Damage(), ultimate == 'A' ? plain + 1 : plain - 1);
    }
}

TEST(Fighters, TheDwarfsLightningMayLeapFromWhomHeHits) {
    for (char ultimate : {' ', 'A'}) {
        Duel duel(Dwarf, {"######", "#@m.m#", "######"}, {.level = 3, .ultimate = ultimate});
        duel.Cast("Right").Wait(1);
        EXPECT_EQ(duel.Lost(1), ultimate == 'A' ? duel.Damage() : 0);
    }
    for (int level : {4, 5}) {
        Duel duel(Dwarf, {"######", "#@m.m#", "######"}, {.level = level, .ultimate = 'B'});
        EXPECT_FLOAT_EQ(duel.hero->StoneBonus(), 1.2f);
        duel.foes[0]->SetHP(1);
        duel.Cast("Right").Wait(1);
        EXPECT_EQ(duel.Lost(1), level == 5 ? duel.Damage() : 0) << "at his best it leaps from the dead";
    }
}

TEST(Fighters, TheDarkSwordMansSkillKillsLeaveSouls) {
    for (char ultimate : {' ', 'A'}) {
        Duel duel(DarkSwordMan, {"########", "#@m....#", "#.....m#", "########"}, {.ultimate = ultimate});
        duel.foes[0]->SetHP(1);
        duel.Cast("Right").Wait(3);
        EXPECT_EQ(duel.Lost(1) > 0, ultimate == 'A');
    }
}

TEST(Fighters, TheSylphsWindEscapesOrStrengthensHer) {
    for (char ultimate : {'A', 'B'}) {
        Duel duel(Sylph, {"#######", "#@m.m.#", "#######"}, {.ultimate = ultimate});
        const int damage = duel.Damage();
        duel.Strike("Right", 5);
        EXPECT_EQ(duel.hero->Tokens(), 1);
        EXPECT_EQ(duel.Lost(1) > 0, ultimate == 'A');
        EXPECT_EQ(duel.Damage() > damage, ultimate == 'B');
        duel.Wait(5.5);
        EXPECT_EQ(duel.hero->Tokens(), ultimate == 'A');
    }
}

TEST(Fighters, TheMonksUltimatesSendWindOrGlass) {
    Duel wind(Monk, {"########", "#@m..m.#", "########"}, {.ultimate = 'A'});
    wind.Press("Right", wind.hero->GetSkillTime() + 0.15);
    Harm(*wind.hero, {.damage = 1, .by = wind.foes[0]});
    wind.Wait(0.1).Release("Right").Wait(1);
    EXPECT_EQ(wind.Lost(1), 3 * wind.Damage());

    Duel glass(Monk, {"#####", "#@m.#", "#####"}, {.ultimate = 'B'});
    glass.StrikeInRow("Right", 3);
    EXPECT_TRUE(glass.hero->glassBarriorObject->ActiveSelf());
    glass.Wait(5);
    EXPECT_FALSE(glass.hero->glassBarriorObject->ActiveSelf());
}

TEST(Fighters, SpiritsStrengthenTheReaperAndFade) {
    Duel duel(Reaper, {"###", "#@#", "###"}, {.ultimate = 'B'});
    const int damage = duel.Damage();
    duel.hero->tokens->Count(4);
    EXPECT_EQ(duel.Damage(), std::ceil(1.2 * damage));
    for (int left : {3, 2, 1, 0, 0}) {
        duel.Wait(10.1);
        EXPECT_EQ(duel.hero->Tokens(), left);
    }
}

TEST(Fighters, TheBerserkersLastPointIsGuardedOrHisSkillIsFree) {
    for (char ultimate : {'A', 'B'}) {
        Duel duel(Berserker, {"#####", "#@m.#", "#####"}, {.level = 5, .ultimate = ultimate});
        const int hp = duel.hero->HP();
        duel.Cast("Right");
        EXPECT_EQ(duel.hero->HP(), ultimate == 'B' ? hp : hp - 1);
        duel.hero->HP(-5);
        EXPECT_EQ(duel.hero->HP(), 1) << "once in a while he survives";
        EXPECT_EQ(duel.hero->glassBarriorObject->ActiveSelf(), ultimate == 'A');
    }
}

TEST(Fighters, SomeKillsBySkillStrengthenThem) {
    for (PlayerType type : {DarkSwordMan, BloodMage}) {
        for (char ultimate : {' ', 'B'}) {
            Duel duel(type, {"######", "#@...#", "#....#", "######"}, {.ultimate = ultimate});
            Player& hero = *duel.hero;
            hero.VampireRate = 0;
            hero.SetLife(5);
            int won = 0;
            for (int kills = 0; kills < 60; ++kills) {
                duel.Place(2, 2).SetHP(1);
                const int before = hero.Life();
                duel.Cast("Right").Wait(0.5);
                won += hero.Life() - before + (type == BloodMage);  // what she pays
                hero.SetLife(5);
            }
            EXPECT_EQ(won > 0, ultimate == 'B') << Name(type);
            EXPECT_LT(won, 15) << Name(type);
        }
    }
}

TEST(Fighters, ThePoorMansStepsMaySetOffAnything) {
    Duel duel(Poor, {"########", "#......#", "#......#", "#..@...#", "#.m....#", "########"}, {.level = 5, .ultimate = 'B'});
    bool isFrozen = false;
    std::set<int> losses;
    for (int i = 0; i < 40; ++i) {
        const int before = duel.Lost(0);
        duel.walk.Key(i % 2 ? "Left" : "Right").Steps(1.5);
        isFrozen |= duel.foes[0]->Frozen;
        losses.insert(duel.Lost(0) - before);
        duel.Wait(2);
    }
    EXPECT_TRUE(isFrozen);
    EXPECT_GT(losses.size(), 2u) << "not each time the same";
}

// Who takes up his way later is as strong as he was when he left it.
TEST(Fighters, HaveTheirDeedsAgainOnAnotherDay) {
    for (PlayerType type : {Ghoul, KeyMaster}) {
        const auto begin = [type] {
            auto duel = std::make_unique<Duel>(type, std::vector<std::string>{"####", "#@m#", "####"}, Trained{.level = 5, .ultimate = 'B'});
            duel->hero->AttackDamage = 200;
            return duel;
        };
        auto duel = begin();
        duel->foes[0]->SetHP(1);
        type == Ghoul ? duel->Cast("Right") : duel->Strike("Right");
        duel->hero->LeaveRoom(true);
        const int damage = duel->Damage();
        EXPECT_NE(damage, 200) << Name(type);
        std::vector<int> kept;
        for (const int* deed : duel->hero->Deeds()) kept.push_back(*deed);

        duel.reset();
        duel = begin();
        for (std::size_t i = 0; i < kept.size(); ++i) *duel->hero->Deeds()[i] = kept[i];
        EXPECT_EQ(duel->Damage(), damage) << Name(type);
    }
}

}  // namespace
