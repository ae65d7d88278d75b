#include "Monsters.h"
#include "Walk.h"
#include "data/ArcadeTypes.h"
#include "enemies/Enemy_EnemyBox.h"
#include "enemies/Enemy_Mimic.h"
#include "world/Danger.h"

// Monsters that don't just walk up and strike.
namespace {

// ---- Mimics ----

TEST(Mimic, IsABoxUntilHeOpensIt) {
    Walk walk({"#######", "#.....#", "#..m..#", "#.....#", "#.....#", "#.....#", "###D###"}, {"###", "#.#", "#E#"});
    Tile& cell = walk.At(3, 4);
    Enemy_Mimic& mimic = *cell.Trigger<Enemy_Mimic>();
    const auto& monsters = walk.grid->curMap->enemyList;
    walk.hero->SetShield(0), walk.hero->ShieldRate = 0;
    const int health = walk.hero->HP();
    walk.Stand(3, 3).play->Wait(3);
    EXPECT_EQ(cell.TileTrigger, TileTrigger::Box);
    EXPECT_EQ(mimic.thisRenderer->sprite.Name(), "Box_Bronze");
    EXPECT_TRUE(monsters.empty() && !cell.ActiveCharacter() && !mimic.hpBarObject->IsActive());

    walk.Key("Up").play->Wait(0.05);
    EXPECT_EQ(walk.Place(), "3 3");
    EXPECT_EQ(monsters, (std::vector<Ref<Enemy>>{&mimic}));
    EXPECT_TRUE(cell.IsCharacter()) << "it can be struck at once";
    walk.play->Wait(0.85);
    EXPECT_EQ(walk.hero->HP(), health);
    EXPECT_EQ(mimic.thisRenderer->sprite.Name(), "Monster_WoodMimic");
    walk.play->Until([&] { return walk.hero->HP() < health; }, 3);

    // Frozen, it waits; then it goes on.
    mimic.Freeze(1);
    walk.Stand(1, 1).play->Until([&] { return Distance(mimic.ThisNode->position, {1, 1}) < 1.1f; }, 8);

    // With its room it comes back as it was.
    Object& room = walk.grid->curMap->ThisObject();
    room.SetActive(false);
    room.SetActive(true);
    walk.play->Wait(0.1);
    EXPECT_EQ(monsters, (std::vector<Ref<Enemy>>{&mimic}));
    EXPECT_TRUE(mimic.Thinks() && mimic.thisAnimator->IsState("Open"));
}

// ---- Those that call others, or help them ----

class HelperTest : public MonsterTest {
protected:
    std::size_t Others() const { return room.enemyList.size() - 1; }
    Object& home = Object::Make("Enemy", &room.ThisObject());
};

TEST_F(HelperTest, ABoxCallsFiveMonsters) {
    hero.isHide = true;
    Monster& box = Put(SpawnEnemyType::EnemyBox1, {1, 1});
    box.Daze(100);
    arena.Pass(3.1);
    EXPECT_EQ(Others(), 1u) << "2 s, and a second for the marker";
    arena.Pass(4);
    EXPECT_EQ(Others(), 2u);
    arena.Pass(40);
    EXPECT_EQ(Others(), 5u);
    EXPECT_EQ(box.ThisNode, arena.At(1, 1));

    Monster& broken = Put(SpawnEnemyType::EnemyBox2, {5, 5});
    arena.Pass(2.5);
    broken.HP(0);
    arena.Pass(10);
    EXPECT_EQ(room.enemyList.size(), 7u) << "the one that it had called still came";
    EXPECT_TRUE(arena.At(5, 5)->tile->IsEmptyTile() || arena.At(5, 5)->tile->ActiveCharacter());
}

TEST_F(HelperTest, WavesComeOutOfABoxThatCannotBeHurt) {
    const AssetHandle body = Assets::Load("Enemies/ArcadeEnemyBox");
    auto& box = *body.Template()->Copy({1, 1}, 0, &home).Find<Enemy_ArcadeEnemyBox>();
    EXPECT_EQ(arena.arcade.arcadeWaveEnemyBoxList.size(), 1u);
    EXPECT_FALSE(arena.At(1, 1)->tile->IsEmptyTile());
    box.HP(1);
    EXPECT_EQ(box.HP(), box.MaxHP);

    using enum SpawnEnemyType;
    EXPECT_FALSE(box.Spawn({}));
    EXPECT_FALSE(box.Spawn({{Frog}, {0}, {1}})) << "nothing can be drawn";
    arena.arcade.played = ArcadeMode::EnemyWave;
    for (int i = 0; i < 10; ++i) EXPECT_TRUE(box.Spawn({{Frog, Bat, Ghoul}, {2, -5, 3}, {7, 8, 9}})) << i;
    EXPECT_FALSE(box.Spawn({{Frog}, {1}, {1}})) << "no cell near it is free";
    hero.isHide = true;
    arena.Pass(1.1);
    ASSERT_EQ(room.enemyList.size(), 10u);
    for (auto& monster : room.enemyList) EXPECT_EQ(monster->arcadeWaveShardCount, monster->enemyType == MonsterType::Frog ? 7 : 9);
    arena.arcade.WaveShardDropRate = 100;
    room.enemyList[0]->arcadeWaveShardCount = 0;  // as a slime's young
    for (auto& monster : std::vector(room.enemyList)) monster->FinishOff();
    EXPECT_EQ(arena.pools.CountOut(PoolCategory::Item), 9);
    box.ThisObject().SetActive(false);
    EXPECT_TRUE(arena.arcade.arcadeWaveEnemyBoxList.empty());
}

TEST_F(HelperTest, ALichCallsThreeWhileItHunts) {
    Monster& lich = Put(SpawnEnemyType::EldRich, {3, 6});
    hero.IsImmotal = true;
    for (int i = 0; i < 4; ++i) {
        arena.Pass(2.9);
        lich.Daze(0.1f);
    }
    EXPECT_EQ(Others(), 0u) << "whoever interrupts it wins time";
    arena.Pass(3.6);
    room.ThisObject().SetActive(false);
    room.ThisObject().SetActive(true);
    arena.Pass(3.6);
    EXPECT_EQ(Others(), 1u) << "who only leaves the room doesn't";
    arena.Pass(40);
    EXPECT_EQ(Others(), 3u);
    EXPECT_TRUE(lich.ExistHP());
}

TEST_F(HelperTest, ATreeHealsAllOthers) {
    hero.isHide = true;
    Monster& tree = Put(SpawnEnemyType::ChildTreant, {1, 1});
    Monster& ghoul = Put(SpawnEnemyType::Ghoul, {5, 5});
    tree.SetHP(50), ghoul.SetHP(5);
    tree.Daze(3);
    arena.Pass(3.9);
    EXPECT_EQ(ghoul.HP(), 5);
    arena.Pass(0.8);
    EXPECT_EQ(ghoul.HP(), ghoul.MaxHP);
    ghoul.SetHP(5);
    arena.Pass(5);
    EXPECT_EQ(ghoul.HP(), ghoul.MaxHP);
    EXPECT_EQ(tree.HP(), 50);
}

// ---- Those that strike from below and above ----

TEST_F(HelperTest, AVineComesUpWhereHeStood) {
    hero.ShieldRate = 0;
    arena.room->enterNode = hero.ThisNode;
    Monster& plant = Put(SpawnEnemyType::AbyssPlant, {0, 0});
    const int health = hero.HP();
    arena.Pass(0.3);
    EXPECT_FALSE(Danger::IsAt({3, 3})) << "he has just come in";
    arena.room->enterNode = nullptr;
    arena.Pass(0.3);
    EXPECT_TRUE(Danger::IsAt({3, 3}));
    hero.TryTransferNodeOccupancy(arena.At(2, 3));
    hero.ThisObject().Position({2, 3});
    arena.Pass(1);
    EXPECT_EQ(hero.HP(), health) << "he has moved on";
    arena.Pass(4);
    EXPECT_LT(hero.HP(), health);

    // On a trap's cell he is safe from it, and from wizards.
    arena.At(2, 3)->tile->SetTrigger(TileTrigger::Thorn, &home);
    arena.Pass(2);
    const int left = hero.HP();
    Put(SpawnEnemyType::RoyalWizard, {4, 5});
    arena.Pass(8);
    EXPECT_EQ(hero.HP(), left);
    arena.At(2, 3)->tile->SetTrigger(TileTrigger::Empty, nullptr);
    plant.HP(0);
    arena.Pass(5);
    EXPECT_LT(hero.HP(), left) << "a wizard throws at any angle";
}

// ---- Slimes ----

TEST_F(HelperTest, SomeLeaveASlimeThatBurstsAmongTheOthers) {
    hero.isHide = true;
    Bless(SynergyType::SlimeExplosion);
    Monster& tree = Put(SpawnEnemyType::ChildTreant, {1, 2});
    Monster& second = Put(SpawnEnemyType::ChildTreant, {2, 1});
    Monster& ghoul = Put(SpawnEnemyType::Ghoul, {1, 1});
    ghoul.HP(0);
    ASSERT_EQ(room.enemyList.size(), 3u);
    const Ref<Enemy> slime = room.enemyList.back();
    const int health = hero.HP();
    arena.Pass(0.9);
    EXPECT_EQ(tree.HP() + second.HP(), tree.MaxHP * 2);
    arena.Pass(0.2);
    EXPECT_FALSE(slime->ExistHP());
    EXPECT_LT(tree.HP() + second.HP(), tree.MaxHP * 2);
    EXPECT_EQ(hero.HP(), health);
    EXPECT_EQ(room.enemyList.size(), 2u) << "and leaves none itself";
    arena.Pass(2);
    EXPECT_EQ(arena.pools.CountOut(PoolCategory::BabySlime), 0) << "the next one can have its body";
}

}  // namespace
