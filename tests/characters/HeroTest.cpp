#include <gtest/gtest.h>

#include "characters/Arena.h"
#include "characters/HeroAttack.h"
#include "characters/HeroGrowth.h"
#include "characters/Lease.h"
#include "characters/Projectile.h"
#include "characters/SwipeDetector.h"
#include "data/AlterTypes.h"
#include "data/ArtifactData.h"
#include "data/BuffData.h"
#include "enemies/Enemy.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "world/Box.h"

COMPONENT(Dummy);

namespace {

class HeroTest : public testing::Test {
protected:
    void SetUp() override {
        profile.InfomationInit();
        Log::exceptions.clear();
    }
    void TearDown() override { EXPECT_EQ(Log::exceptions, std::vector<std::string>()); }

    Arena arena;
    GameManager& game = arena.game;
    BuffDebuffManager& buffs = arena.buffs;
    Infomation& profile = arena.profile;
    Player& hero = arena.Enter("SwordMan", {3, 3});
};

// ---- Statistics ----

TEST_F(HeroTest, StatisticsFollowTheirFormulas) {
    struct Case {
        const char* name;
        std::function<void()> given;
        std::function<float()> asked;
        float expected;
    };
    auto damage = [&] { return static_cast<float>(hero.GetDamage()); };
    auto maxHP = [&] { return static_cast<float>(hero.GetMaxHP()); };
    auto& arcade = arena.arcade;
    auto& artifacts = arena.artifacts;
    const Case cases[] = {
        {"plain damage", [] {}, damage, 10},
        {"a rate is rounded up", [&] { buffs.AttackDamageRate = 1.02f; }, damage, 11},
        {"a factor comes after rounding", [&] { buffs.AttackDamageRate = 1.02f; },
         [&] { return static_cast<float>(hero.CalculateAttackDamage(0, 1.5f, 0)); }, 17},
        {"artifacts count as far as the arcade lets them", [&] { artifacts.artifactAttack = 4, artifacts.stoneAttack = 2, arcade.ArcadeStoneArtifactStatRate = 0.5f; },
         damage, 13},
        {"the priest blesses in the abyss", [&] { arena.priest.AttackDamage = 5, arena.grid.selectedStage = 9; }, damage, 15},
        {"and only there", [&] { arena.priest.AttackDamage = 5, arena.grid.selectedStage = 8; }, damage, 10},
        {"bosses feel the sixth stone", [&] { artifacts.stoneBossDamageRate = 0.5f, arena.grid.isBossMap = true; }, damage, 15},
        {"what comes past the rate", [&] { buffs.AttackDamageRate = 2; },
         [&] { return static_cast<float>(hero.CalculateAttackDamage(0, 1, 3)); }, 23},
        {"the last leaf at its HP", [&] { Bless(AlterType::LastLeaf), hero.SetHP(buffs.Data().lastLeafHp); }, damage,
         std::ceil(10 * buffs.Data().lastLeafDamageRate)},
        {"but not behind a shield", [&] { Bless(AlterType::LastLeaf), hero.SetHP(buffs.Data().lastLeafHp), hero.SetShield(1); }, damage, 10},
        {"never below 1", [&] { buffs.AttackDamageRate = 0; }, damage, 1},
        {"never above 99999", [&] { hero.AttackDamage = 123456; }, damage, 99999},
        {"unless it is asked without that", [] {}, [&] { return static_cast<float>(hero.FinalizeAttackDamage(123456, false)); }, 123456},
        {"a contract takes all of it", [&] { buffs.ContractOn = true; }, damage, 0},

        {"HP of all who give some", [&] { hero.levelPlusHP = 1, arena.priest.PlayerHP = 2, arena.treasure.PlusHP = 3, arena.shop.purchaseHP = 4; }, maxHP, 24},
        {"at least 1", [&] { hero.MaxHP = -5; }, maxHP, 1},
        {"one point", [&] { Bless(AlterType::DevilPledge); }, maxHP, 1},

        {"blows", [] {}, [&] { return hero.GetAttackDelay(); }, 0.5f},
        {"faster blows", [&] { buffs.PlusAttackDelayRate = 1.5f, hero.LevelAttackSpeedBonus = 0.5f; }, [&] { return hero.GetAttackDelay(); }, 0.25f},
        {"the slowest", [&] { buffs.PlusAttackDelayRate = 0.05f; }, [&] { return hero.GetAttackDelay(); }, 5},
        {"the fastest", [&] { buffs.PlusAttackDelayRate = 50; }, [&] { return hero.GetAttackDelay(); }, 0.1f},
        {"steps", [&] { buffs.PlusMoveSpeedRate = 0.5f, artifacts.stoneMoveSpeed = 0.5f; }, [&] { return hero.GetMoveSpeed(); }, 5.7f},
        {"at most 10 a second", [&] { buffs.PlusMoveSpeedRate = 9; }, [&] { return hero.GetMoveSpeed(); }, 10},
        {"a charge", [&] { hero.LevelCastingSpeedBonus = 1; }, [&] { return hero.GetSkillTime(); }, 0.3f},
        {"the shortest", [&] { hero.LevelCastingSpeedBonus = 99; }, [&] { return hero.GetSkillTime(); }, 0.2f},

        {"blocks", [&] { buffs.ShieldRate = 5, artifacts.artifactDefenseRate = 3; }, [&] { return hero.GetShieldRate(); }, 18},
        {"up to a limit", [&] { buffs.ShieldRate = 75; }, [&] { return hero.GetShieldRate(); }, 70},
        {"and knows what it would be", [&] { buffs.ShieldRate = 75; }, [&] { return hero.GetShieldRate(), hero.totalShieldRate; }, 85},
        {"steals life up to 10", [&] { buffs.VampireRate = 12; }, [&] { return hero.GetVampireRate(); }, 10},
    };
    for (const Case& test : cases) {
        buffs.ClearBuffDebuff();
        artifacts.artifactAttack = artifacts.stoneAttack = artifacts.artifactDefenseRate = 0;
        artifacts.stoneBossDamageRate = artifacts.stoneMoveSpeed = 0;
        arcade.ArcadeStoneArtifactStatRate = 1;
        arena.priest.AttackDamage = arena.priest.PlayerHP = arena.treasure.PlusHP = arena.shop.purchaseHP = 0;
        arena.grid.isBossMap = false, arena.grid.selectedStage = 1;
        hero.Init();
        test.given();
        EXPECT_FLOAT_EQ(test.asked(), test.expected) << test.name;
    }
}

TEST_F(HeroTest, AShieldFighterHasNoHP) {
    arena.shop.purchaseHP = 4;
    Player& other = arena.Enter("DarkSwordMan", {1, 1});
    EXPECT_EQ(other.GetMaxHP(), 0);
    EXPECT_EQ(other.Shield(), other.Data().shield + 4);
}

TEST_F(HeroTest, LevelsAndUltimatesAddToHisRecord) {
    struct Case { int level, ultimate, plusHP, attack; float block, skillRate; } cases[] = {
        {0, 0, 0, 0, 0, 2}, {1, 0, 1, 0, 0, 2}, {3, 2, 2, 2, -3, 2.5f}, {4, 1, 2, -1, 8, 3}, {5, 0, 2, 3, 5, 3}};
    for (auto& test : cases) {
        profile.playerLevel[PlayerType::SwordMan] = test.level;
        profile.playerPlusLevel[PlayerType::SwordMan] = 5;
        profile.playerUltimateSkill[PlayerType::SwordMan] = test.ultimate;
        for (int again = 0; again < 2; ++again) hero.Init();  // nothing piles up
        const std::string at = "level " + std::to_string(test.level);
        EXPECT_EQ(hero.levelPlusHP, test.plusHP) << at;
        EXPECT_EQ(hero.HP(), 14 + test.plusHP) << at;
        EXPECT_EQ(hero.AttackDamage, 10 + test.attack) << at;
        EXPECT_FLOAT_EQ(hero.ShieldRate, 10 + test.block) << at;
        EXPECT_FLOAT_EQ(hero.skillDamageRate, test.skillRate) << at;
    }
    profile.playerPlusLevel[PlayerType::SwordMan] = 4;
    profile.playerUltimateSkill[PlayerType::SwordMan] = 1;
    hero.Init();
    EXPECT_EQ(hero.AttackDamage, 13) << "no ultimate yet";
}

// ---- HP and shield ----

TEST_F(HeroTest, DamageFollowsWhatHeHolds) {
    struct Case {
        const char* name;
        std::function<void()> done;
        int hp, shield;
    } cases[] = {
        {"a loss", [&] { hero.HP(7); }, 7, 0},
        {"struck from behind, and greedy: 3, 5, 8", [&] { hero.IsBackAttacked = true, Bless(AlterType::Greed), hero.HP(7); },
         10 - static_cast<int>(std::ceil(5 * buffs.Data().greedDamagedRate)), 0},
        {"a skewer takes one hit, however hard", [&] { Bless(SynergyType::Shashlik), buffs.ShashlikCount(1), hero.HP(-89), hero.HP(9); }, 9, 0},
        {"a card is charged", [&] { Bless(AlterType::CreditCard), hero.HP(9); }, 10, 0},
        {"no healing over the maximum", [&] { hero.HP(99); }, 14, 0},
        {"a shield spills nothing", [&] { hero.SetShield(2), hero.Shield(-3), hero.SetShield(0); }, 10, 0},
        {"one point", [&] { Bless(AlterType::AngelicDevotion), hero.HP(12), hero.Shield(3); }, 1, 0},
        {"SetHP knows that, too", [&] { Bless(AlterType::AngelicDevotion), hero.SetHP(5), hero.SetShield(4); }, 1, 0},
        {"shields become health", [&] { Bless(AlterType::BloodPack), hero.SetShield(2), hero.Shield(5); }, 13, 2},
        {"nothing between floors", [&] { game.FloorStart(false), hero.HP(1), hero.Shield(5); }, 10, 0},
    };
    for (auto& test : cases) {
        buffs.ClearBuffDebuff();
        game.FloorStart(true);
        hero.IsBackAttacked = false;
        hero.Init();
        hero.SetShield(0);
        hero.SetHP(10);
        test.done();
        EXPECT_EQ(hero.HP(), test.hp) << test.name;
        EXPECT_EQ(hero.Shield(), test.shield) << test.name;
    }
}

TEST_F(HeroTest, BlessingsFollowHisHPAndShield) {
    const BuffData& data = buffs.Data();
    Bless(AlterType::HolyWater, AlterType::Barrier, AlterType::LastLeaf);
    hero.SetShield(2);
    hero.SetHP(data.lastLeafHp);
    EXPECT_EQ(buffs.GetAttackDamage(), 2 * data.holyWaterShieldRate);
    const int damage = hero.GetDamage();
    EXPECT_FALSE(hero.IsOnLastLeaf()) << "behind a shield";

    hero.SetShield(0);
    hero.SetHP(std::min(data.lastLeafHp, data.barrierEventHP));
    EXPECT_EQ(buffs.GetAttackDamage(), 0);
    EXPECT_FLOAT_EQ(buffs.ShieldRate, data.barrierShieldRate);
    EXPECT_GT(hero.GetDamage(), damage);

    hero.SetHP(hero.GetMaxHP());
    EXPECT_FLOAT_EQ(buffs.ShieldRate, 0);
    EXPECT_FALSE(hero.IsOnLastLeaf());
}

// ---- Flashes, poison, death ----

TEST_F(HeroTest, FlashesProtectForTheirTime) {
    game.playerBlinkTypes = {{{1, 0, 0, 1}, 0.3f, 2}, {white, 1, 3}};
    const auto look = [&] { return hero.thisRenderer->material ? hero.thisRenderer->material->name : "Default"; };
    hero.Blink(0);
    EXPECT_TRUE(hero.IsBlink);
    EXPECT_EQ(look(), "Flat");
    arena.Pass(0.14);
    EXPECT_EQ(look(), "Default");
    hero.IsPoison = true;
    arena.Pass(0.2);
    EXPECT_FALSE(hero.IsBlink);
    EXPECT_EQ(look(), "Sickened");

    hero.BlinkAll(1);
    EXPECT_TRUE(hero.IsImmotal && hero.IsBlinkTrap);
    hero.ThisObject().SetActive(false);  // another hero is chosen for a moment
    hero.ThisObject().SetActive(true);
    EXPECT_TRUE(hero.IsImmotal) << "his protection goes on";
    arena.Pass(1.1);
    EXPECT_FALSE(hero.IsImmotal) << "and ends";

    hero.BlinkAll(1);
    arena.Pass(0.6);
    hero.BlinkAll(1);  // as by a second star
    hero.IsImmotal = false;  // as after a skill
    arena.Pass(0.6);
    EXPECT_TRUE(hero.IsImmotal);
    arena.Pass(0.5);
    EXPECT_FALSE(hero.IsImmotal);
}

TEST_F(HeroTest, PoisonTicksUntilHeIsDead) {
    hero.SetHP(5);
    hero.SetShield(1);
    hero.Start(hero.Poison(2, 0.5f));
    arena.room->safeAreaStartX = arena.room->safeAreaEndX = 9;  // nowhere near him
    arena.Pass(0.6);
    EXPECT_EQ(hero.Shield(), 0);
    EXPECT_EQ(hero.HP(), 5) << "the shield takes all of a tick";
    arena.Pass(1.5);
    EXPECT_EQ(hero.HP(), 3) << "a tick during his flash does nothing";
}

TEST_F(HeroTest, CharmsAndArtifactsBringHimBack) {
    Bless(AlterType::Charm);
    const_cast<BuffData&>(buffs.Data()).charmRate = 101;
    hero.HP(-3);
    EXPECT_EQ(hero.HP(), 1);
    EXPECT_FALSE(buffs.Has(AlterType::Charm)) << "spent";
    EXPECT_TRUE(hero.IsImmotal);
    arena.Pass(1.2);

    arena.artifacts.isArtifact4 = true;
    arena.artifacts.artifactReviveRate = 101;
    hero.isAttackable = hero.isMoveable = false, hero.skillOn = true;  // amid a skill
    hero.HP(0);
    EXPECT_TRUE(hero.IsDie);
    EXPECT_TRUE(hero.thisAnimator->IsState("Die"));
    EXPECT_EQ(hero.ThisNode->tile->TileTrigger, TileTrigger::Obstacle) << "nobody walks over him";
    for (int tenths = 0; tenths < 40 && !hero.ExistHP(); ++tenths) arena.Pass(0.1);
    arena.Pass(0.1);
    EXPECT_TRUE(hero.IsImmotal) << "who felled him stands beside him";
    EXPECT_EQ(hero.HP(), RecordOf<ArtifactData>().artifact4ReviveHP);
    EXPECT_FALSE(hero.IsDie);
    EXPECT_EQ(hero.ThisNode->tile->TileTrigger, TileTrigger::Empty);
    EXPECT_TRUE(hero.isAttackable && hero.isMoveable && !hero.skillOn);
}

// What brings him back, in the order in which it is asked for. He falls, lies, and gets up.
TEST_F(HeroTest, BlessingsBringHimBack) {
    const BuffData& data = buffs.Data();
    Enemy& foe = arena.PlaceMonster({5, 5}, 50);
    auto takeRevenge = [&] { Bless(SynergyType::Revenge), buffs.ObsessionTarget = hero.attackedEnemy = &foe; };
    struct Case {
        const char* name;
        std::function<void()> given;
        int hp;
        std::function<bool()> isSpent;
    } cases[] = {
        {"revenge", takeRevenge, data.reviveHP,
         [&] { return !buffs.Has(SynergyType::Revenge) && buffs.Has(SynergyType::RevengeIncarnation) && hero.revengeFire->IsActive() && arena.alters.synergyUnlock[SynergyType::RevengeIncarnation] == 1; }},
        {"halo", [&] { Bless(AlterType::Halo); }, data.reviveHP, [&] { return !buffs.Has(AlterType::Halo); }},
        {"one feather of many", [&] { Bless(SynergyType::PhoenixFeather); }, 1, [&] { return buffs.Has(SynergyType::PhoenixFeather) && buffs.Gathered(SynergyType::PhoenixFeather) == 1; }},
        {"the last feather", [&] { Bless(SynergyType::PhoenixFeather), buffs.run.gathered[SynergyType::PhoenixFeather] = data.phoenixFeatherReviveMaxCount - 1; },
         data.phoenixFeatherReviveHP, [&] { return !buffs.Has(SynergyType::PhoenixFeather) && hero.GetMaxHP() == data.phoenixFeatherReviveHP; }},
        {"revenge comes first", [&] { takeRevenge(), Bless(AlterType::Halo, SynergyType::PhoenixFeather); }, data.reviveHP,
         [&] { return !buffs.Has(SynergyType::Revenge) && buffs.Has(AlterType::Halo) && buffs.Gathered(SynergyType::PhoenixFeather) == 0; }},
    };
    for (auto& test : cases) {
        buffs.ClearBuffDebuff();
        hero.SetHP(3);
        test.given();
        hero.HP(0);
        arena.Pass(0.8);
        EXPECT_TRUE(hero.IsDie && !hero.ExistHP()) << test.name;
        arena.Pass(4);
        EXPECT_EQ(hero.HP(), test.hp) << test.name;
        EXPECT_TRUE(test.isSpent()) << test.name;
        EXPECT_FALSE(hero.IsDie || hero.IsImmotal) << test.name;
        EXPECT_TRUE(hero.thisAnimator->IsState("Idle")) << test.name << ": " << hero.thisAnimator->StateName();
        EXPECT_EQ(hero.ThisNode->tile->TileTrigger, TileTrigger::Empty) << test.name;
    }
}

// What burns, circles or poisons him begins anew.
TEST_F(HeroTest, HeGetsUpWhole) {
    BuffData& data = const_cast<BuffData&>(buffs.Data());
    const float poisonTime = std::exchange(data.poisonTime, 0.5f);
    arena.room->safeAreaStartX = arena.room->safeAreaEndX = 9;  // nowhere near him
    Bless(AlterType::Halo, AlterType::Satellite, AlterType::Heater, AlterType::Poison);
    const int cool = hero.GetDamage();
    for (int step = 0; step < 25; ++step) buffs.PlayerMove();
    EXPECT_GT(hero.GetDamage(), cool);
    hero.SetShield(0), hero.SetHP(1);
    arena.Pass(1);
    EXPECT_FALSE(hero.ExistHP()) << "by his own poison";
    for (int tenths = 0; tenths < 80 && !hero.ExistHP(); ++tenths) arena.Pass(0.1);
    arena.Pass(0.1);
    EXPECT_EQ(hero.GetDamage(), cool);
    EXPECT_TRUE(hero.satellite->ActiveSelf());
    hero.SetHP(10);
    arena.Pass(3);
    EXPECT_LT(hero.HP(), 10);
    data.poisonTime = poisonTime;
}

TEST_F(HeroTest, TheGlassOfABlowLastsForItsTime) {
    hero.WearGlass(1);
    hero.ThisObject().SetActive(false);  // another hero is chosen for a moment
    hero.ThisObject().SetActive(true);
    EXPECT_FALSE(hero.glassBarriorObject->ActiveSelf()) << "it doesn't wait for him";

    hero.WearGlass(1);
    Bless(AlterType::GlassCloak);
    arena.Pass(2);
    EXPECT_TRUE(hero.glassBarriorObject->ActiveSelf()) << "a cloak stays";
}

TEST_F(HeroTest, AGhoulGetsUpByHimself) {
    PutContent("templates/Heroes/Riser.xml", R"(
        <use template="Heroes/Hero">
            <Player_Ghoul playerType="Ghoul"/>
            <repeat each="0 1" as="skin"> <object name="Skin {skin}"> <Animator controller="Ghoul"/> </object> </repeat>
        </use>)");
    hero.ThisObject().SetActive(false);
    Player& ghoul = arena.Enter("Riser", {2, 2});
    Bless(AlterType::Satellite);
    ghoul.HP(0);
    arena.Pass(0.4);
    EXPECT_TRUE(ghoul.thisAnimator->IsState("Lying"));
    arena.Pass(1.2);
    EXPECT_EQ(ghoul.HP(), 2);
    EXPECT_EQ(ghoul.revivesLeft, 0);
    EXPECT_TRUE(ghoul.satellite->ActiveSelf());
    EXPECT_FALSE(ghoul.IsDie);
    EXPECT_TRUE(ghoul.thisAnimator->IsState("Idle"));
    arena.Pass(1.5);
    Bless(AlterType::Halo);
    ghoul.HP(0);
    arena.Pass(0.4);
    EXPECT_TRUE(ghoul.thisAnimator->IsState("Die")) << "once";
}

TEST_F(HeroTest, BlackLightEndsWhoIsWeak) {
    Dummy &weak = arena.Place({4, 3}, 2), &safe = arena.Place({2, 3}, 2);
    safe.IsImmotal = true;
    for (Dummy* foe : {&weak, &safe}) foe->BlackLightSword(foe->ThisObject().Position());
    arena.Pass(0.2);
    EXPECT_TRUE(weak.ExistHP() && weak.IsDead);
    arena.Pass(0.2);
    EXPECT_FALSE(weak.ExistHP());
    EXPECT_TRUE(safe.ExistHP() && !safe.IsDead);
}

TEST_F(HeroTest, FallsHurtAndEndOnSolidGround) {
    game.dropDamage = 3;
    const NodeRef ledge = hero.ThisNode, hole = arena.At(4, 3);
    hole->tile->TileType = TileType::Empty;
    ASSERT_TRUE(hero.TryTransferNodeOccupancy(hole));
    hero.ThisObject().Position(hole->position);
    hero.ThisObject().Send(NAME_OF(Character, Drop));
    hero.ThisObject().Send(NAME_OF(Character, Drop));  // once is enough
    arena.Pass(0.08);
    EXPECT_EQ(hero.thisRenderer->sortingLayer, "Drop") << "or he would lie on the floor before the hole";
    arena.Pass(0.42);
    EXPECT_LT(hero.ThisObject().Position().y, 2);
    EXPECT_EQ(hero.thisRenderer->sortingLayer, "Drop");
    EXPECT_EQ(hero.thisRenderer->ThisObject().layer, 0) << "over the darkness he would be seen through the floor";
    arena.Pass(1);
    EXPECT_EQ(hero.ThisObject().Position(), ledge->position);
    EXPECT_EQ(hero.ThisNode, ledge);
    EXPECT_EQ(hero.HP(), 11);
    EXPECT_EQ(game.stageMistake, 1);
    EXPECT_FALSE(hero.IsDrop);
    EXPECT_EQ(hero.thisRenderer->ThisObject().layer, Layers::Number("Eye"));

    // One that kills him: he comes back beside the hole, too.
    arena.Pass(1);
    game.dropDamage = 50;
    Bless(AlterType::Halo);
    ASSERT_TRUE(hero.TryTransferNodeOccupancy(hole));
    hero.ThisObject().Position(hole->position);
    hero.Drop();
    arena.Pass(1);
    EXPECT_TRUE(hero.IsDie && hero.IsDrop);
    EXPECT_EQ(hero.thisRenderer->sortingLayer, "Drop") << "or he would lie on the wall below the hole";
    arena.Pass(3);
    EXPECT_EQ(hero.HP(), buffs.Data().reviveHP);
    EXPECT_EQ(hero.ThisObject().Position(), ledge->position);
    EXPECT_EQ(hero.thisRenderer->sortingLayer, "Character");
    EXPECT_TRUE(hero.standing->IsActive() && !hero.IsDie && !hero.IsDrop);
    EXPECT_EQ(ledge->tile->TileTrigger, TileTrigger::Empty);
}

// ---- Blows ----

TEST_F(HeroTest, HisAnimationStrikesWhomHeAimsAt) {
    Dummy& dummy = arena.Place({2, 3}, 50);
    hero.thisPlayerAttack->Target = &dummy;
    hero.thisAnimator->SetBool("Attack", true);
    arena.Pass(0.1);
    EXPECT_EQ(dummy.HP(), 50) << "he draws back";
    arena.Pass(0.4);
    EXPECT_EQ(dummy.HP(), 40);
    EXPECT_TRUE(dummy.IsBlink);
    EXPECT_FALSE(hero.thisPlayerAttack->Target);
}

TEST_F(HeroTest, BlowsGoThroughTheirSteps) {
    const BuffData& data = buffs.Data();
    struct Case {
        const char* name;
        std::function<void(Dummy&)> given;
        int hp, shield;
    } cases[] = {
        {"plain", [](Dummy&) {}, 90, 0},
        {"a shield takes all of it", [](Dummy& foe) { foe.SetShield(1); }, 100, 0},
        {"icicles on the frozen", [&](Dummy& foe) { Bless(AlterType::Icicle), foe.Frozen = true; }, 100 - 10 * data.icicleDamage, 0},
        {"an ice sword strikes the frostbitten twice", [&](Dummy& foe) { Bless(SynergyType::IceSword), foe.isFrostbite = true; },
         90 - data.attackBuff - static_cast<int>(std::ceil(static_cast<float>(10 + data.attackBuff) * data.iceSwordDamageRate)), 0},
        {"the orb adds", [&](Dummy&) { Bless(AlterType::FrenzyOrb), buffs.OrbFrenzyDamage = 7; }, 83, 0},
    };
    for (auto& test : cases) {
        buffs.ClearBuffDebuff();
        Dummy& dummy = arena.Place({2, 3}, 100);
        test.given(dummy);
        hero.thisPlayerAttack->Attack(dummy, hero.GetDamage());
        EXPECT_EQ(dummy.HP(), test.hp) << test.name;
        EXPECT_EQ(dummy.Shield(), test.shield) << test.name;
        dummy.ThisObject().Destroy();
    }

    hero.isHide = true, hero.curHideTurn = 2;
    hero.SetHP(5);
    buffs.run.earned.VampireRate = 10;
    Dummy& dummy = arena.Place({2, 3}, 100000);
    for (int i = 0; i < 200; ++i) hero.thisPlayerAttack->Attack(dummy, 1);
    EXPECT_FALSE(hero.isHide) << "whoever strikes is seen";
    EXPECT_GT(hero.HP(), 5) << "and steals life";
}

TEST_F(HeroTest, HeChargesAndFiresHisSkill) {
    Enemy& foe = arena.PlaceMonster({4, 3}, 50);
    SwipeDetector::OnSkillChargeStart(Direction::Right);
    EXPECT_EQ(hero.Direction(), Direction::Right);
    arena.Pass(0.5);
    EXPECT_TRUE(hero.thisAnimator->IsState("Charge"));
    SwipeDetector::OnSkillActive();
    SwipeDetector::OnSkillChargeEnd();
    EXPECT_FALSE(hero.isAttackable);
    arena.Pass(0.6);
    EXPECT_EQ(foe.HP(), 30) << "twice his damage, on who stands ahead";
    EXPECT_TRUE(hero.isAttackable);

    SwipeDetector::OnSkillActive();
    hero.ThisObject().SetActive(false);
    EXPECT_TRUE(hero.isAttackable) << "a skill that is cut off leaves no lock";
}

// ---- Shots ----

class ShotTest : public HeroTest {
protected:
    Projectile& Shoot(Vec2 from, Direction way, Projectiles kind = Projectiles::Projectile_Arrow) {
        auto shot = arena.pools.PopFromPool(kind, from)->Find<Projectile>();
        shot->firstNode = arena.grid.GetNode(from);
        shot->player = &hero;
        shot->damage = 4;
        shot->attackCheckLayer = hero.thisPlayerAttack->attackCheckLayer;
        shot->SetDirection(way);
        return *shot;
    }
};

TEST_F(ShotTest, FlyAsFarAsTheyReach) {
    struct Case { Direction way; float distance; double seconds; Vec2 place; } cases[] = {
        {Direction::Up, 3, 0.2, {3, 5}}, {Direction::Left, 3, 0.1, {2, 3}}, {Direction::DownRight, 9, 0.2, {4.4142f, 1.5858f}}};
    for (auto& test : cases) {
        Projectile& shot = Shoot({3, 3}, test.way);
        shot.distance = test.distance;
        arena.Pass(test.seconds);
        EXPECT_LT(Distance(shot.ThisObject().Position(), test.place), 0.25f) << Name(test.way);
        Vec2 end;
        while (shot.IsActiveAndEnabled()) end = shot.ThisObject().Position(), arena.Pass(0.02);
        EXPECT_NEAR(Distance(end, {3, 3}), std::min(test.distance, 5.6f), 0.2f) << Name(test.way) << ", or out of the room";
    }
}

TEST_F(ShotTest, AGunnerNeverMissesTwice) {
    PutContent("templates/Heroes/Shooter.xml", R"(
        <use template="Heroes/Hero">
            <Player_Gunner playerType="Gunner"/>
            <repeat each="0 1" as="skin"> <object name="Skin {skin}"> <Player_Gunner_Attack/> </object> </repeat>
        </use>)");
    hero.ThisObject().SetActive(false);
    Player& gunner = arena.Enter("Shooter", {2, 2});
    Enemy& foe = arena.PlaceMonster({3, 5}, 20);
    for (int hp : {20, 16, 16, 12}) {
        Projectile& shot = Shoot({3, 3}, Direction::Up);
        shot.player = &gunner;
        shot.accuracy = 0;
        arena.Pass(0.4);
        EXPECT_EQ(foe.HP(), hp);
    }
}

TEST_F(ShotTest, HitWhoStandsInTheirWay) {
    Enemy &near = arena.PlaceMonster({3, 4}, 20), &far = arena.PlaceMonster({3, 5}, 20);
    Ref<Object> shot = &Shoot({3, 3}, Direction::Up).ThisObject();
    arena.Pass(0.3);
    EXPECT_EQ(near.HP(), 16);
    EXPECT_EQ(far.HP(), 20) << "the first one ends it";
    EXPECT_FALSE(shot && shot->IsActive());

    Shoot({3, 3}, Direction::Up).isPierce = true;
    arena.Pass(0.3);
    EXPECT_EQ(near.HP() + far.HP(), 12 + 16) << "unless it pierces";

    Projectile& effect = Shoot({3, 3}, Direction::Up);
    effect.isPlayerAttack = false;
    near.IsBlinkTrap = true;
    arena.Pass(0.3);
    EXPECT_EQ(near.HP(), 12) << "an effect spares whom a trap has just hurt";
}

// It becomes two that fly to its sides, through everybody, and split no more.
TEST_F(ShotTest, AFireballSplits) {
    Enemy* struck = &arena.PlaceMonster({3, 4}, 20);
    std::vector<Enemy*> aside, safe{&arena.PlaceMonster({3, 5}, 20), &arena.PlaceMonster({2, 5}, 20), &arena.PlaceMonster({1, 3}, 20)};
    for (float x : {1.0f, 2.0f, 4.0f, 5.0f}) aside.push_back(&arena.PlaceMonster({x, 4}, 20));
    Shoot({3, 3}, Direction::Up, Projectiles::Projectile_Fireball);
    arena.Pass(1.5);
    EXPECT_EQ(struck->HP(), 16);
    for (Enemy* foe : aside) EXPECT_EQ(foe->HP(), 16) << foe->ThisObject().Position().x;
    for (Enemy* foe : safe) EXPECT_EQ(foe->HP(), 20) << foe->ThisObject().Position().x;
}

TEST_F(ShotTest, BreakPots) {
    Object& pot = Object::Make("Pot");
    pot.Position({3, 5});
    pot.Add<Collider>();
    pot.Add<DestroyObstacle>();
    arena.At(3, 5)->tile->SetTrigger(TileTrigger::Obstacle, &pot);
    Shoot({3, 3}, Direction::Up);
    arena.Pass(0.3);
    EXPECT_EQ(arena.At(3, 5)->tile->TileTrigger, TileTrigger::Empty);
}

TEST_F(HeroTest, WhoRemembersSomebodyNoticesANewLife) {
    Dummy& dummy = arena.Place({2, 3}, 5);
    const Lease lease(dummy);
    EXPECT_TRUE(lease);
    dummy.ThisObject().SetActive(false);
    EXPECT_FALSE(lease);
    dummy.ThisObject().SetActive(true);
    EXPECT_FALSE(lease);
}

TEST(HeroGrowth, NamesFieldsThatItsHeroHas) {
    for (auto& [name, growth] : AllRecords<HeroGrowth>()) {
        const ComponentClass* type = ComponentClass::Find("Player_" + name);
        ASSERT_TRUE(type) << name;
        auto check = [&](const FieldChanges& line) {
            for (auto& change : line.changes)
                EXPECT_NE(std::ranges::find(type->describe().fields, change.field, &Field::name), type->describe().fields.end())
                    << name << " has no " << change.field;
        };
        for (auto& level : growth.levels) check(level);
        check(growth.ultimateA);
        check(growth.ultimateB);
    }
}

}  // namespace
