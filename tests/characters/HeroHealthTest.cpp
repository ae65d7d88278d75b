#include <gtest/gtest.h>

#include "characters/Arena.h"
#include "characters/Hits.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"

namespace {

using P = PlayerType;
using enum AlterType;
using S = SynergyType;

class HeroHealthTest : public testing::Test {
protected:
    void Begin(Player& who, int hp, int shield, const std::vector<Kind>& held) {
        buffs.ClearBuffDebuff();
        who.MaxHP = who.FightsOnShield() ? 0 : 14;
        who.SetHP(hp), who.SetShield(shield);
        for (Kind kind : held) Bless(kind);
    }

    Arena arena;
    BuffDebuffManager& buffs = arena.buffs;
    Player& hero = arena.Enter("SwordMan", {3, 3});
};

}  // namespace

TEST_F(HeroHealthTest, HealthMeansSomethingElseToSome) {
    struct Case {
        PlayerType who;
        std::vector<Kind> held;
        Gain gain;
        int hp, maxHP, shield, attack = 0;
    } cases[] = {
        {P::SwordMan, {}, {.heal = 2}, 2, 0, 0},
        {P::SwordMan, {}, {.heal = 20}, 4, 0, 0},
        {P::SwordMan, {}, {.maxHP = 2, .shield = 1}, 2, 2, 1},
        {P::DarkSwordMan, {}, {.heal = 2}, 0, 0, 2},
        {P::DarkSwordMan, {}, {.heal = 2, .from = Gain::Heart}, 0, 0, 0},
        {P::DarkSwordMan, {}, {.maxHP = 1, .from = Gain::Heart}, 0, 0, 1},
        {P::DarkSwordMan, {}, {.maxHP = 2, .shield = 1}, 0, 0, 3},
        {P::Berserker, {}, {.shield = 2}, 2, 0, 0},
        {P::Berserker, {}, {.shield = 2, .asHP = 3}, 3, 0, 0},
        {P::Berserker, {}, {.maxHP = 1, .shield = 2, .raisesBerserker = true}, 3, 3, 0},
        {P::SwordMan, {S::PurpleHeart}, {.heal = 1}, 1, 0, 0},
        {P::SwordMan, {S::PurpleHeart}, {.heal = 1, .from = Gain::Heart}, 1, 0, 1},
        {P::SwordMan, {S::PurpleHeart}, {.shield = 2, .from = Gain::Good}, 0, 0, 3},
        {P::DarkSwordMan, {S::PurpleHeart}, {.heal = 1, .from = Gain::Heart}, 0, 0, 0},
        {P::Berserker, {S::PurpleHeart}, {.heal = 1, .from = Gain::Heart}, 1, 0, 0},
        {P::SwordMan, {DevilPledge}, {.heal = 4}, 0, 0, 0, 0},
        {P::SwordMan, {DevilPledge}, {.heal = 4, .asStrength = 4}, 0, 0, 0, 4},
        {P::Berserker, {DevilPledge}, {.maxHP = 2, .shield = 1}, 0, 0, 0, 3},
        {P::SwordMan, {AngelicDevotion}, {.maxHP = 2, .shield = 1}, 0, 0, 0, 0},
        {P::DarkSwordMan, {S::PhoenixFeather}, {.heal = 2, .shield = 1}, 0, 0, 0, 0},
    };
    for (auto& test : cases) {
        hero.ThisObject().SetActive(false);
        Player& other = arena.Enter(std::string(Name(test.who)).c_str(), {3, 3});
        Begin(other, other.FightsOnShield() ? 0 : 10, 2, test.held);
        const int hp = other.HP(), maxHP = other.GetMaxHP(), shield = other.Shield(), attack = buffs.GetAttackDamage();
        const int risen = Give(other, test.gain);
        const auto which = "case " + std::to_string(&test - cases);
        EXPECT_EQ(other.HP() - hp, test.hp) << which;
        EXPECT_EQ(other.GetMaxHP() - maxHP, test.maxHP) << which;
        EXPECT_EQ(risen, test.maxHP) << which;
        EXPECT_EQ(other.Shield() - shield, test.shield) << which;
        EXPECT_EQ(buffs.GetAttackDamage() - attack, test.attack) << which;
        other.ThisObject().SetActive(false);
    }
}

TEST_F(HeroHealthTest, AMealIsMoreThanItHeals) {
    auto eat = [&](Gain::Source from) { return Give(hero, {.heal = 1, .isFood = true, .from = from}); };
    Begin(hero, 14, 0, {S::Shashlik, S::Buffet});
    int risen = 0;
    for (int i = 0; i < 100; ++i) EXPECT_EQ(eat(Gain::Good), 0);
    for (int i = 0; i < 100; ++i) risen += eat(Gain::Heart);
    EXPECT_EQ(buffs.ShashlikCount(), buffs.shashlikGauge) << "who is full keeps the rest";
    EXPECT_NEAR(risen, buffs.Data().buffetRate, 20);
    EXPECT_EQ(hero.HP(), 14 + risen);

    Begin(hero, 1, 0, {NatureForce, S::PhoenixFeather});
    eat(Gain::Heart), eat(Gain::Heart);
    EXPECT_EQ(buffs.GetAttackDamage(), buffs.Data().natureForceAttackPlus) << "even if it doesn't heal";
}

// A hit of 5 points on 14 HP.
TEST_F(HeroHealthTest, MuchCanKeepAHitFromHim) {
    using G = Guards;
    constexpr int spikes = G::Trap | G::Barrior;
    auto block = [&] { hero.ShieldRate = 1000, arena.game.maxShieldRate = 101; };
    auto glass = [&] { hero.glassBarriorObject->SetActive(true); };
    auto contract = [&] { buffs.ContractOn = true; };
    auto blink = [&] { hero.IsBlink = true; };
    auto flash = [&] { hero.IsBlinkTrap = true; };
    auto isBloodMage = [&] { hero.playerType = P::BloodMage; };
    struct Case {
        const char* name;
        int guards;
        std::function<void()> given;
        int hp, shield = 0, mistakes = 1;
        bool isHit = true;
    } cases[] = {
        {"a blow", G::Unseen, [] {}, 9},
        {"a shield spills nothing", G::Unseen, [&] { hero.SetShield(3); }, 14},
        {"he blinks", G::Unseen, blink, 14, 0, 0, false},
        {"he blocks", G::Unseen, block, 14, 0, 0, false},
        {"glass breaks", G::Unseen, glass, 14, 0, 0, false},
        {"a holy shield halves it", G::Unseen, [] { Bless(HolyShield); }, 11},
        {"a bloodstained dagger doubles it", G::Unseen, [] { Bless(BloodstainedDagger); }, 4},
        {"a contract takes all of it", G::Unseen, contract, 14},
        {"blood flows easily", G::Unseen, isBloodMage, 6},
        {"who is dead feels nothing, and makes no mistake", G::Unseen, [&] { hero.SetHP(0); }, 0, 0, 0, false},

        {"a wound is no blow", G::Wound, [&] { block(), Bless(BloodstainedDagger), isBloodMage(); }, 9, 0, 0},
        {"glass stops it", G::Wound, glass, 14, 0, 0, false},
        {"a contract does, and spares the glass", G::Wound, [&] { contract(), glass(); }, 14, 0, 0},
        {"a stare meets him while he blinks", G::Barrior, [&] { blink(), flash(); }, 9, 0, 0},

        {"spikes don't ask for blessings", spikes, [&] { blink(), block(), Bless(S::Tom), isBloodMage(); }, 6},
        {"glass helps", spikes, glass, 14, 0, 0, false},
        {"and a flash", spikes, flash, 14, 0, 0, false},
        {"Tom helps against some", spikes | G::Tom, [] { Bless(S::Tom); }, 14, 0, 0, false},
        {"arrows break", spikes | G::BrokenArrow, [] { Bless(BrokenArrow); }, 14, 0, 0, false},

        {"nothing helps", 0, [&] { glass(), block(), flash(); }, 9, 0, 0},
        {"but that", 0, [&] { hero.IsImmotal = true; }, 14, 0, 0, false},
        {"nor does anything break between two rooms", G::Unseen, [&] { arena.game.FloorStart(false), glass(); }, 14, 0, 0, false},

        {"what saves her, saves her from all of it", G::Unseen,
         [&] { isBloodMage(), Bless(S::InsurancePolicy), buffs.run.gathered[S::InsurancePolicy] = buffs.Data().insurancePolicyCount - 1, hero.SetHP(5); }, 1},
        {"so does a piece of her skewer", G::Unseen, [&] { isBloodMage(), Bless(S::Shashlik), buffs.ShashlikCount(1); }, 14},
    };
    Enemy& foe = arena.PlaceMonster({0, 0}, 100);
    for (auto& test : cases) {
        Begin(hero, 14, 0, {});
        arena.game.stageMistake = 0, arena.game.maxShieldRate = 70, hero.ShieldRate = 0;
        hero.IsBlink = hero.IsBlinkTrap = hero.IsImmotal = false;
        hero.glassBarriorObject->SetActive(false);
        test.given();
        const bool isTrap = (test.guards & G::Trap) == G::Trap;
        EXPECT_EQ(Harm(hero, {.damage = 5, .cause = "Test", .by = isTrap ? nullptr : &foe, .guards = test.guards}), test.isHit) << test.name;
        EXPECT_EQ(hero.HP(), test.hp) << test.name;
        EXPECT_EQ(hero.Shield(), test.shield) << test.name;
        EXPECT_EQ(arena.game.stageMistake, test.mistakes) << test.name;
        if (!arena.game.FloorStart()) EXPECT_TRUE(hero.glassBarriorObject->ActiveSelf()) << test.name;
        arena.game.FloorStart(true);
        arena.Pass(1);
    }
}
