#include <gtest/gtest.h>

#include "Bless.h"
#include "characters/Arena.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "engine/Animator.h"
#include "engine/Random.h"
#include "heroes/SecondShadow.h"
#include "ui/Panel.h"
#include "world/Danger.h"

namespace {

using S = SynergyType;
using enum AlterType;

// A hero in the middle of 49 cells, with a monster on each corner of the 25 around him and one beside him.
class LoopsTest : public testing::Test {
protected:
    void SetUp() override {
        Random::Seed(5);
        arena.game.FloorStart(true);
        arena.room->mapType = MapType::MapStage;
        hero.Init();
        for (Vec2 cell : {Vec2{1, 1}, {5, 1}, {1, 5}, {5, 5}, {3, 4}}) foes.push_back(&arena.PlaceMonster(cell, 10000));
        for (Enemy* foe : foes) {
            foe->SetShield(0), foe->SetHP(10000);
            if (std::ranges::find(arena.room->enemyList, Ref(foe)) == arena.room->enemyList.end()) arena.room->enemyList.push_back(foe);
        }
    }
    int Harm() const {
        int harm = 0;
        for (Enemy* foe : foes) harm += 10000 - foe->HP();
        return harm;
    }
    Arena arena;
    BuffDebuffManager& buffs = arena.buffs;
    Player& hero = arena.Enter("SwordMan", {3, 3});
    std::vector<Enemy*> foes;
};

}  // namespace

// What strikes by itself adds to a fight, but doesn't win it alone. None goes on once it is lost.
TEST_F(LoopsTest, StrikeAgainAndAgain) {
    for (Kind kind : std::initializer_list<Kind>{Lightning, Meteor, Laser, PreciseAim, Stardust, Shuriken, Satellite, S::ShadowNinja, PetAbyssPlant, S::GrowthPromotion, S::SupportRequest, S::CarpetBombing, S::EternalTorch}) {
        SCOPED_TRACE(kind.IsSynergy() ? Name(kind.Synergy()) : Name(kind.Blessing()));
        const int before = Harm();
        hero.SetHP(hero.GetMaxHP());
        Bless(kind);
        Arena::Pass(60);
        const float perBlow = static_cast<float>(Harm() - before) / static_cast<float>(hero.GetDamage()) / 120;  // he strikes twice a second
        EXPECT_GT(perBlow, 0.02f);
        EXPECT_LT(perBlow, 2.5f);
        buffs.ClearBuffDebuff();
        Arena::Pass(3);
        const int after = Harm();
        Arena::Pass(20);
        EXPECT_EQ(Harm(), after);
    }
}

TEST_F(LoopsTest, OneShadowFollowsHim) {
    Bless(AlterType::SecondShadow, S::ShadowNinja);
    Arena::Pass(30);
    EXPECT_EQ(std::ranges::count_if(Objects::All<::SecondShadow>(), [](auto& shadow) { return shadow->ThisObject().IsActive(); }), 1);
}

// The laser hurts him, too, so its line is danger; nothing else that he holds is.
TEST_F(LoopsTest, OnlyTheLaserIsDangerToHim) {
    Bless(Meteor, PreciseAim, S::SupportRequest, S::CarpetBombing);
    for (int i = 0; i < 100; ++i) {
        Arena::Pass(0.1);
        EXPECT_TRUE(Danger::All().empty());
    }
    buffs.ClearBuffDebuff();
    Bless(Laser);
    Arena::Pass(3.5);
    EXPECT_GE(Danger::All().size(), 6u);
    Arena::Pass(0.6);
    EXPECT_TRUE(Danger::All().empty());
}

TEST_F(LoopsTest, ALaserSparesWhoReads) {
    Bless(Laser);
    hero.MaxHP = 100;
    auto lost = [&] {
        hero.SetShield(0), hero.SetHP(100);
        Arena::Pass(120);
        return 100 - hero.HP();
    };
    EXPECT_GT(lost(), 0);
    Panel& window = Object::Make("Window").Add<Panel>();
    window.holds = {Act::Steps};
    EXPECT_EQ(lost(), 0) << "he can't step aside";
}

TEST_F(LoopsTest, IceAndMedusaHoldThemStill) {
    auto count = [&](bool Character::* state) { return std::ranges::count_if(foes, [&](Enemy* foe) { return foe->*state; }); };
    Bless(Ice);
    Arena::Pass(0.5);
    EXPECT_EQ(count(&Character::Frozen), 5);
    buffs.AlterOff(Ice);
    EXPECT_EQ(count(&Character::Frozen), 0) << "all thaw";
    Bless(S::MedusaFace);
    Arena::Pass(9.6);
    EXPECT_GT(count(&Character::Stone), 0);
}

TEST_F(LoopsTest, SomeStrengthenHimForAWhile) {
    const int plain = hero.GetDamage();
    auto strike = [&] { buffs.PlayerAttack(*foes.back(), false, Direction::Up); };
    foes.back()->AttackDamage = 3;
    struct Case { AlterType kind; bool strikes; double most, none; };
    for (auto [kind, strikes, most, none] : {Case{BrokenHourglass, false, 0, 40}, {Reflux, true, 0.1, 4}, {ValhallaFlag, true, 0.1, 8}, {BoundHeart, false, 0.2, 0}}) {
        SCOPED_TRACE(Name(kind));
        Bless(kind);
        if (strikes) strike();
        if (most > 0) Arena::Pass(most);
        EXPECT_GT(hero.GetDamage(), plain);
        if (none > 0) {
            Arena::Pass(none);
            EXPECT_EQ(hero.GetDamage(), plain);
        }
        buffs.AlterOff(kind);
        EXPECT_EQ(hero.GetDamage(), plain);
    }
}

// Under a contract his blows do nothing, so there is nothing to strengthen.
TEST_F(LoopsTest, ABoundHeartWaitsForTheEndOfAContract) {
    const int plain = hero.GetDamage();
    auto sign = [this](bool isOn) { buffs.run.earned.ContractOn = isOn, buffs.Recount(); };
    sign(true);
    Bless(BoundHeart);
    Arena::Pass(2);
    EXPECT_EQ(arena.pools.CountOut(PoolCategory::Particle), 1) << "only the heart is seen";
    sign(false);
    Arena::Pass(0.2);
    EXPECT_GT(hero.GetDamage(), plain);
}

// Where others share the harm of a blow, it takes less than the stone may give back.
TEST_F(LoopsTest, TheStoneOfSisyphusHealsNobodyBeyondHisHealth) {
    Bless(SisyphusStone);
    Enemy& foe = *foes.back();
    foe.MaxHP = 10000;
    foe.SetHP(9999);
    for (int blow = 0; blow < 50; ++blow) buffs.PlayerAttack(foe, false, Direction::Up);
    EXPECT_EQ(foe.HP(), foe.MaxHP);
}

// What his steps leave behind strikes who comes there.
TEST_F(LoopsTest, HisWayIsDangerous) {
    hero.PrevNode = foes.back()->ThisNode ? foes.back()->ThisNode : arena.At(3, 4);
    for (AlterType kind : {HolySeed, StardustCloak, Mushroom}) {
        SCOPED_TRACE(Name(kind));
        const int before = Harm();
        Bless(kind);
        for (int i = 0; i < 20; ++i) buffs.PlayerMove();
        Arena::Pass(8);
        EXPECT_GT(Harm(), before);
        buffs.AlterOff(kind);
    }
}

// Of five cells, as he sees them.
TEST_F(LoopsTest, StardustStrikesOnlyWhereItGlitters) {
    Bless(StardustCloak);
    for (int x = 0; x <= 5; ++x) {
        hero.PrevNode = x == 0 ? foes.back()->ThisNode : arena.At(x, 6);
        buffs.PlayerMove();
    }
    const int before = Harm();
    EXPECT_GT(before, 0);
    Arena::Pass(5);
    EXPECT_EQ(Harm(), before);
}

// Cast when he enters a floor: the same pips for the whole of it, shown for three seconds.
TEST_F(LoopsTest, DiceTellWhatAFloorWillBeLike) {
    Bless(Dice, HeartDice, S::LuckyPelago);
    const int plain = hero.GetDamage();
    buffs.ChangeMap();
    EXPECT_TRUE(hero.diceAnimator->ThisObject().IsActive() && hero.heartDiceAnimator->ThisObject().IsActive());
    EXPECT_GT(buffs.HeartDiceHP, 0);
    Arena::Pass(3.2);
    EXPECT_FALSE(hero.diceAnimator->ThisObject().IsActive());
    EXPECT_NE(hero.GetDamage(), plain);
    buffs.ClearBuffDebuff();
    EXPECT_EQ(buffs.HeartDiceHP, 0);
    EXPECT_EQ(buffs.AttackDamageRate, 1);
}

TEST_F(LoopsTest, OneMonsterOfEachRoomIsMarked) {
    Bless(Obsession);
    buffs.ChangeMap();
    Arena::Pass(1);
    const Ref<Enemy> target = buffs.ObsessionTarget;
    ASSERT_TRUE(target);
    Arena::Pass(buffs.Data().obsessionTime);
    EXPECT_FALSE(buffs.ObsessionTarget) << "it is forgotten";
    buffs.ChangeMap();
    Arena::Pass(1);
    EXPECT_FALSE(buffs.ObsessionTarget) << "once in a room";

    buffs.ClearBuffDebuff();
    Bless(Obsession);
    buffs.ChangeMap();
    Arena::Pass(1);
    ASSERT_TRUE(buffs.ObsessionTarget);
    const int before = hero.GetDamage();
    buffs.EnemyDie(*buffs.ObsessionTarget);
    EXPECT_GT(hero.GetDamage(), before);

    buffs.ClearBuffDebuff();
    Bless(S::RevengeIncarnation);
    buffs.ChangeMap();
    Arena::Pass(1);
    ASSERT_TRUE(buffs.ObsessionTarget) << "his killer stayed behind, so he hunts another one";
    buffs.EnemyDie(*buffs.ObsessionTarget);
    EXPECT_FALSE(buffs.Has(S::RevengeIncarnation));
}
