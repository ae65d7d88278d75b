#include "Monsters.h"
#include "data/BuffData.h"
#include "data/MonsterTypes.h"
#include "enemies/EnemyMove.h"
#include "engine/Tween.h"

// What heroes and blessings leave on a monster. The hero hits for 10.
namespace {

class StatusTest : public MonsterTest {
protected:
    StatusTest() { arena.game.enemyBlinkTypes = {{white, 0.12f, 1}}; }
    Monster& PutStill(SpawnEnemyType type, Vec2 cell) {
        Monster& monster = Put(type, cell);
        monster.MaxHP = 100;
        monster.SetHP(100);
        monster.Stun = true;
        return monster;
    }
    std::string Look(const Monster& monster) { return monster.thisRenderer->material ? monster.thisRenderer->material->name : "Default"; }
};

// ---- Held and burning ----

TEST_F(StatusTest, HoldsOnlyWhomItCan) {
    Monster &slime = Put(SpawnEnemyType::Slime, {0, 0}), &golden = Put(SpawnEnemyType::GoldenGhoul, {0, 6});
    struct Case {
        const char* name;
        Character& who;
        std::function<void()> given;
        bool freezes, stuns, petrifies;
    } cases[] = {
        {"a monster", slime, [] {}, true, true, true},
        {"one who flashes from an effect", slime, [&] { slime.IsBlinkTrap = true; }, true, false, false},
        {"an immortal", slime, [&] { slime.IsImmotal = true; }, false, false, false},
        {"one that nothing holds", golden, [] {}, false, false, false},
        {"the hero", hero, [] {}, false, true, true},
        {"the dead", hero, [&] { hero.SetHP(0); }, false, false, false},
    };
    for (auto& test : cases) {
        slime.IsBlinkTrap = slime.IsImmotal = false;
        test.given();
        EXPECT_EQ(test.who.Freeze(0.5f), test.freezes) << test.name;
        EXPECT_EQ(test.who.Daze(0.5f), test.stuns) << test.name;
        EXPECT_EQ(test.who.Petrify(0.5f), test.petrifies) << test.name;
        EXPECT_EQ(test.who.thisAnimator->speed == 0, test.freezes || test.stuns || test.petrifies) << test.name;
        arena.Pass(0.55);
        EXPECT_FALSE(test.who.Frozen || test.who.Stun || test.who.Stone) << test.name;
        EXPECT_EQ(test.who.thisAnimator->speed, 1) << test.name;
    }
    slime.Daze(9), slime.BackAttacked(), slime.VisionToken();
    std::vector<Ref<Object>> signs;            // of whatever else can befall it
    for (Object* sign : slime.ThisObject().Children())
        if (!sign->ActiveSelf()) signs.emplace_back(sign)->SetActive(true);
    arena.Pass(0.1);
    slime.FinishOff();
    slime.BackAttacked();                      // a hidden thief marks whom he has struck
    arena.Pass(0.1);
    signs.insert(signs.end(), {slime.stun, slime.backAttackedMark, slime.visionTokenTransform[0]});
    for (auto& sign : signs) EXPECT_FALSE(sign->IsActive()) << sign->name << ": nothing hangs over the dead";
}

TEST_F(StatusTest, BurnsForItsTicksAndKeepsItsFrost) {
    Monster& slime = PutStill(SpawnEnemyType::Slime, {0, 0});
    EXPECT_FALSE(slime.Burn(2, 3, 0)) << "by chance";
    ASSERT_TRUE(slime.Burn(2, 3));
    EXPECT_FALSE(slime.Burn(50, 9)) << "it burns already";
    EXPECT_EQ(Look(slime), "Burning");
    const double pause = buffs.Data().fireLoopTime;
    slime.IsImmotal = true;
    arena.Pass(pause + 0.1);
    slime.IsImmotal = false;
    EXPECT_EQ(slime.HP(), 100);
    slime.Frostbite();
    arena.Pass(3 * pause);
    EXPECT_EQ(slime.HP(), 94) << "the lost tick comes later";
    arena.Pass(0.5);
    EXPECT_FALSE(slime.Fire);
    EXPECT_EQ(Look(slime), "Frostbite");
    arena.Pass(5);
    EXPECT_EQ(Look(slime), "Default");
}

// ---- Slow ----

TEST_F(StatusTest, InkAndFrostAddUpAndEndOneByOne) {
    Monster& slime = PutStill(SpawnEnemyType::Slime, {0, 0});
    slime.MoveSpeed = 2;
    slime.Inked(), slime.Inked();
    arena.Pass(1);
    slime.Frostbite();
    EXPECT_NEAR(slime.GetMoveSpeed(), 2 * 0.64f * 0.7f, 1e-5f);
    slime.MoveSpeed = 4;  // it flees meanwhile
    arena.Pass(4.1);
    EXPECT_NEAR(slime.GetMoveSpeed(), 4 * 0.7f, 1e-5f);
    arena.Pass(1);
    EXPECT_FLOAT_EQ(slime.GetMoveSpeed(), 4);
    slime.Inked();
    slime.ThisObject().SetActive(false), slime.ThisObject().SetActive(true);
    EXPECT_FLOAT_EQ(slime.GetMoveSpeed(), 1.1f) << "another life";
}

// ---- Marks ----

TEST_F(StatusTest, MarksEndInTheirTime) {
    Monster& frog = PutStill(SpawnEnemyType::Frog, {0, 0});
    frog.BackAttacked();
    frog.SoulHunterMark(4);
    arena.Pass(3);
    frog.SoulHunterMark(4);
    frog.HP(90);
    EXPECT_EQ(frog.HP(), 85) << "hits hurt half as much again";
    arena.Pass(3);
    EXPECT_TRUE(frog.hunterMark->ActiveSelf()) << "the second one began anew";
    arena.Pass(1.1);
    EXPECT_FALSE(frog.hunterMark->ActiveSelf());
    EXPECT_TRUE(frog.IsBackAttacked && frog.backAttackedMark->ActiveSelf());
    arena.Pass(3);
    EXPECT_FALSE(frog.IsBackAttacked || frog.backAttackedMark->ActiveSelf());
}

TEST_F(StatusTest, BearsThreeTokensForTenSecondsEach) {
    Monster& frog = PutStill(SpawnEnemyType::Frog, {0, 0});
    auto seen = [&] { return std::ranges::count_if(frog.visionTokenTransform, [](auto& token) { return token->ActiveSelf(); }); };
    for (int i = 0; i < 4; ++i, arena.Pass(2)) frog.VisionToken();
    EXPECT_EQ(frog.visionToken, 3);
    EXPECT_EQ(seen(), 3);
    arena.Pass(2.1);
    EXPECT_EQ(frog.visionToken, 2) << "the fourth changed nothing";
    arena.Pass(0.1);
    EXPECT_EQ(seen(), 2);
    frog.VisionErase();
    frog.VisionToken();
    arena.Pass(9);
    EXPECT_EQ(frog.visionToken, 1) << "those that were taken end no other";
    arena.Pass(1.1);
    EXPECT_EQ(seen(), 0);
}

// They would hang over the hole, or slide on over the floor.
TEST_F(StatusTest, FallsWithoutItsSigns) {
    Monster& frog = PutStill(SpawnEnemyType::Frog, {0, 0});
    frog.BackAttacked();
    frog.VisionToken();
    frog.SetRedEye(true);
    ASSERT_TRUE(frog.Daze(5));
    arena.Pass(0.1);
    frog.Drop();
    arena.Pass(0.3);
    ASSERT_TRUE(frog.ThisObject().IsActive());
    frog.SetRedEye(true);  // it is no longer beside the hero
    EXPECT_FALSE(frog.isRedEye) << "it would be seen through the floor";
    for (auto& sign : {frog.backAttackedMark, frog.stun, frog.visionTokenTransform[0]}) EXPECT_FALSE(sign->ActiveSelf()) << sign->name;
}

// ---- Harm that lasts, after 2.5 s ----

TEST_F(StatusTest, IsHurtAgainAndAgainInTheWrongPlace) {
    using enum SynergyType;
    auto tokens = [&](Monster& it) {
        profile.playerPlusLevel[PlayerType::VisionMage] = 5, profile.playerUltimateSkill[PlayerType::VisionMage] = 1;
        arena.game.playerList[static_cast<std::size_t>(PlayerType::VisionMage)] = &hero;
        arena.game.selectedPlayerType = PlayerType::VisionMage;
        it.EnsureStatusTicks();
        it.VisionToken();
    };
    const BuffData& data = buffs.Data();
    auto share = [](float rate) { return static_cast<int>(std::ceil(10 * rate)); };
    const int ice = share(data.iceSynergyDamageRate), swamp = share(data.sewerDemonKingDamageRate);
    struct Case {
        const char* name;
        Vec2 cell;
        std::function<void(Monster&)> given;
        int lost;
    } cases[] = {
        {"nothing is held", {2, 2}, [](Monster&) {}, 0},
        {"beside the lord of ice", {2, 2}, [](Monster&) { Bless(Icelord); }, ice * (1 + static_cast<int>(2.4f / data.iceSynergyDamageTime))},
        {"two cells away", {1, 3}, [](Monster&) { Bless(Icelord); }, 0},
        {"he has lost it since", {2, 2}, [&](Monster&) { Bless(Icelord), arena.Pass(0.5), buffs.DeactivateSynergy(Icelord); }, ice},
        {"on dry land", {5, 5}, [](Monster&) { Bless(SewerDemonKing); }, 0},
        {"in a swamp", {5, 5}, [](Monster& it) { Bless(SewerDemonKing), it.ThisNode->tile->TileType = TileType::Swamp; }, 3 * swamp},
        {"immortal", {5, 5}, [](Monster& it) { Bless(SewerDemonKing), it.IsImmotal = true; }, 0},
        {"with a token, from a second on", {0, 6}, tokens, 6},
        {"while it can't be struck", {0, 6}, [&](Monster& it) { tokens(it), it.enemyType = MonsterType::Prince; }, 0},
    };
    for (auto& test : cases) {
        buffs.ClearBuffDebuff();
        Monster& frog = PutStill(SpawnEnemyType::Frog, test.cell);
        test.given(frog);
        arena.Pass(2.5);
        EXPECT_EQ(frog.HP(), 100 - test.lost) << test.name;
        frog.enemyType = MonsterType::Frog;
        arena.game.selectedPlayerType = hero.playerType;
        arena.pools.PushToPool(&frog.ThisObject());
    }
    Bless(Icelord);
    Monster& late = PutStill(SpawnEnemyType::Frog, {2, 2});
    arena.Pass(0.3);
    EXPECT_EQ(late.HP(), 100 - ice) << "who comes later knows of it";
}

// ---- Pushed. It stands at 1, 1. ----

TEST_F(StatusTest, IsPushedAwayFromTheAttacker) {
    struct Case {
        const char* name;
        Vec2 from, to;
        std::vector<Vec2> blocked;
    } cases[] = {
        {"from the left", {0, 1}, {2, 1}, {}}, {"from afar", {5, 1}, {0, 1}, {}}, {"from below", {1, 0}, {1, 2}, {}}, {"from above", {1, 2}, {1, 0}, {}},
        {"from a corner", {0, 0}, {1, 2}, {}}, {"aside, then", {0, 0}, {2, 1}, {{1, 2}}}, {"nowhere", {0, 0}, {1, 1}, {{1, 2}, {2, 1}}},
        {"never aside from before", {1, 0}, {1, 1}, {{1, 2}}}};
    for (auto& test : cases) {
        std::vector<Object*> others;
        for (Vec2 cell : test.blocked) others.push_back(&arena.Place(cell, 10).ThisObject());
        Monster& slime = Put(SpawnEnemyType::Slime, {1, 1});
        buffs.PalmLeafFan(slime, grid.GetNode(test.from));
        EXPECT_EQ(slime.ThisNode->position, test.to) << test.name;
        arena.Pass(0.2);
        EXPECT_EQ(slime.ThisObject().Position(), test.to) << test.name;
        EXPECT_TRUE(!slime.ForceMoving && slime.thisEnemyMove->Finish()) << test.name;
        arena.pools.PushToPool(&slime.ThisObject());
        for (Object* other : others) other->Destroy();
        arena.Pass(0.02);
    }
}

TEST_F(StatusTest, PushesCanEndInAPitAndCanBeCutOff) {
    arena.At(2, 1)->tile->TileType = TileType::Empty;
    for (auto [type, falls] : {std::pair{SpawnEnemyType::Slime, true}, {SpawnEnemyType::Bat, false}, {SpawnEnemyType::Ghost, false}}) {
        Monster& monster = Put(type, {1, 1});
        monster.ForceMove(arena.At(2, 1));
        arena.Pass(0.3);
        EXPECT_EQ(monster.IsDrop, falls) << Name(type);
        EXPECT_EQ(monster.ExistHP(), !falls) << Name(type);
        EXPECT_EQ(monster.standing->IsActive(), !falls) << "its shadow would slide over the floor";
        arena.Pass(2);
        arena.pools.PushToPool(&monster.ThisObject());
    }
    Monster& frog = PutWalker(SpawnEnemyType::Frog, {1, 4});
    const Object& body = frog.ThisObject().Child(0);
    const Vec2 ground = body.LocalPosition();
    frog.thisEnemyMove->Find(arena.At(1, 6));  // in the middle of a step
    frog.ForceMove(arena.At(0, 5));
    arena.Pass(0.04);
    EXPECT_TRUE(frog.ForceMoving);
    Tweens::Kill(frog.ThisObject());
    EXPECT_FALSE(frog.ForceMoving);
    EXPECT_TRUE(frog.thisEnemyMove->Find(arena.At(0, 2))) << "it can walk on";
    frog.Stun = true;
    arena.Pass(1);
    EXPECT_EQ(body.LocalPosition(), ground) << "and comes down from each hop";

    room.mapType = MapType::MapLobby;
    const NodeRef home = frog.ThisNode;
    frog.ForceMove(arena.At(5, 5));
    EXPECT_EQ(frog.ThisNode, home) << "not in the camp";
}

}  // namespace
