#include "Monsters.h"
#include "data/ArcadeTypes.h"
#include "data/MonsterTypes.h"
#include "enemies/EnemyProjectile.h"
#include "world/Danger.h"

// Monsters that help or bring others, and those that throw bombs.
namespace {

class SummonTest : public MonsterTest {
protected:
    Ref<Object> Mark(Vec2 cell) { return arena.pools.PopFromPoolSummonEnemy(SpawnEnemyType::Frog, cell, &home); }
    bool IsPending() const { return arena.pools.HasPendingSummonEnemyMarkers(); }
    Object& home = Object::Make("Enemy", &room.ThisObject());
};

// ---- Markers ----

TEST_F(SummonTest, MarksACellAndBringsAMonsterThere) {
    Tile& tile = *arena.At(1, 1)->tile;
    Object& thing = Object::Make("Web");
    tile.SetTrigger(TileTrigger::Thorn, &thing);
    const Ref<Object> marker = Mark({1, 1});
    EXPECT_TRUE(IsPending());
    EXPECT_FALSE(tile.IsEmptyTile()) << "nobody can step there";
    Mark({1, 1});
    arena.Pass(0.9);
    EXPECT_TRUE(room.enemyList.empty());
    arena.Pass(0.15);
    ASSERT_EQ(room.enemyList.size(), 1u) << "the second marker brought nobody";
    EXPECT_EQ(tile.ActiveCharacter(), room.enemyList[0]);
    EXPECT_TRUE(room.enemyList[0]->thisAnimator->IsState("Spawn")) << "it grows, and doesn't stand there all at once";
    EXPECT_EQ(tile.TileTrigger, TileTrigger::Thorn);
    EXPECT_EQ(tile.triggerObj, Ref(&thing));
    EXPECT_FALSE(IsPending() || marker->ActiveSelf());
    arena.pools.PushAllMapObjects();
    EXPECT_EQ(room.enemyList.size(), 1u) << "it belongs to the room from now on";

    const Ref<Object> cutOff = Mark({5, 5});
    cutOff->SetActive(false);
    EXPECT_TRUE(arena.At(5, 5)->tile->IsSpawnTile()) << "it leaves no cell blocked";
    arena.arcade.played = ArcadeMode::EnemyWave;
    arena.arcade.isWaveBuffSelect = true;
    Mark({5, 5});
    arena.Pass(1.1);
    EXPECT_EQ(room.enemyList.size(), 1u) << "nobody comes while the player chooses";
}

// Doors open and the boss counts once, whoever was about to come.
TEST_F(SummonTest, TheRoomIsWonOnceNobodyComes) {
    struct Case {
        const char* name;
        double before;  // s, from the marker to the last one's death; below 0: there is none
        bool isBlocked;
    } cases[] = {{"no marker", -1, false}, {"it brings somebody", 0.2, false}, {"it brings nobody", 0.1, true}, {"nor does it just after the death", 0.95, true}};
    auto slowsDown = [] { return std::exchange(Clock::timeScale, 1.0f) < 1; };  // for a breath, when it is won
    for (int wins = 0; auto& test : cases) {
        arena.game.bossClear = true;
        Monster& last = Put(SpawnEnemyType::Ghoul, {0, 0});
        Ref<Dummy> inTheWay;
        if (test.before >= 0) Mark({5, 5});
        if (test.isBlocked) inTheWay = &arena.Place({5, 5}, 10);
        arena.Pass(std::max(test.before, 0.0));
        last.HP(0);
        int shown = slowsDown();
        EXPECT_EQ(shown, test.before < 0) << test.name;
        for (int i = 0; i < 200; ++i, shown += slowsDown()) {
            arena.Pass(0.02);
            if (!room.enemyList.empty()) room.enemyList[0]->HP(0);
        }
        EXPECT_EQ(shown, 1) << test.name;
        EXPECT_EQ(profile.bossClear, ++wins) << test.name;
        if (inTheWay) inTheWay->ThisObject().Destroy();
        arena.Pass(0.02);
    }
}

// ---- Healers ----

TEST_F(SummonTest, HealersHealAllOthers) {
    Monster &healer = Put(SpawnEnemyType::Ghoul, {0, 0}), &frog = Put(SpawnEnemyType::Frog, {6, 6}), &golden = Put(SpawnEnemyType::GoldenGhoul, {0, 6});
    for (Monster* monster : {&healer, &frog, &golden}) monster->Stun = true, monster->SetHP(5);
    const Ref<Animator> body = healer.thisAnimator;
    body->ThisObject().Add(ComponentClass::Find("EnemyHealing"));
    body->SetController("Healer");
    for (MonsterType type : {MonsterType::Ghoul, MonsterType::AbyssBringer}) {
        healer.enemyType = type;
        body->SetBool("Attack", true);
        arena.Pass(0.7);
        body->SetBool("Attack", false);
        arena.Pass(0.5);
        for (Monster* monster : {&healer, &frog, &golden}) EXPECT_EQ(monster->abyssBarrior->ActiveSelf(), type == MonsterType::AbyssBringer);
    }
    EXPECT_EQ(frog.HP(), frog.MaxHP);
    EXPECT_EQ(healer.HP(), 5);
    EXPECT_EQ(golden.HP(), 5);
}

// ---- Shots and bombs ----

TEST_F(SummonTest, ACurseFliesThreeWays) {
    Monster& mage = PutWalker(SpawnEnemyType::DarkMage, {1, 3});
    mage.Stun = true;
    mage.enemyType = MonsterType::CurseMage;
    mage.Direction(Direction::Right);
    mage.ThisObject().FindBelow<EnemyAttackFire>()->Fire();
    arena.Pass(0.3);
    std::vector<int> ways;  // degrees
    for (auto& shot : Objects::All<EnemyProjectile>()) {
        const Vec2 way = shot->ThisObject().Position() - Vec2{1, 3};
        ways.push_back(static_cast<int>(std::lround(std::atan2(way.y, way.x) * 180 / 3.14159f)));
    }
    std::ranges::sort(ways);
    EXPECT_EQ(ways, (std::vector{-45, 0, 45}));
}

TEST_F(SummonTest, BombsFallWhereTheHeroStoodASecondAgo) {
    using enum EnemyProjectiles;
    struct Case {
        const char* name;
        EnemyProjectiles bomb;
        Vec2 steps;
        bool isSlain, hurts, turns;
    } cases[] = {
        {"fire", EnemyProjectile_FireBomb, {}, false, true, false},   {"of the abyss", EnemyProjectile_AbyssFireBomb, {}, false, true, false},
        {"it turns his head", EnemyProjectile_ReverseBomb, {}, false, false, true}, {"he steps up", EnemyProjectile_FireBomb, {0, 1}, false, false, false},
        {"or aside", EnemyProjectile_FireBomb, {1, 0}, false, false, false}, {"its thrower is gone", EnemyProjectile_FireBomb, {}, true, false, false}};
    auto isSeen = [] { return std::ranges::any_of(Objects::All<EnemyProjectile>(), [](auto& bomb) { return bomb->ThisObject().IsActive(); }); };
    hero.ShieldRate = 0;
    for (auto& test : cases) {
        auto& mage = dynamic_cast<Enemy_LongDistance&>(Put(SpawnEnemyType::DarkMage, {0, 6}));
        mage.Stun = true;
        mage.AttackProjectilesType = test.bomb;
        hero.isReverse = false;
        const int before = hero.HP();
        const NodeRef home = hero.ThisNode;
        mage.ThisObject().FindBelow<EnemyAttackFire>()->Fire();
        EXPECT_TRUE(Danger::IsAt(home->position)) << test.name;
        arena.Pass(0.5);
        hero.TryTransferNodeOccupancy(home->GetNode(static_cast<int>(test.steps.x), static_cast<int>(test.steps.y)));
        hero.ThisObject().Position(hero.ThisNode->position);
        if (test.isSlain) mage.ThisObject().SetActive(false);
        EXPECT_EQ(Danger::IsAt(home->position), !test.isSlain) << test.name;
        arena.Pass(0.45);
        EXPECT_EQ(hero.HP(), before) << test.name;
        arena.Pass(0.15);
        mage.ThisObject().SetActive(false);
        arena.Pass(0.2);
        EXPECT_EQ(isSeen(), !test.isSlain) << test.name << ": the blast outlasts him";
        arena.Pass(1.6);
        EXPECT_EQ(hero.HP(), before - test.hurts) << test.name;
        EXPECT_EQ(hero.isReverse, test.turns) << test.name;
        EXPECT_FALSE(isSeen()) << "it went back";
        hero.TryTransferNodeOccupancy(home);
        hero.ThisObject().Position(home->position);
        arena.pools.PushToPool(&mage.ThisObject());
    }
}

}  // namespace
