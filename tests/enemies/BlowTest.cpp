#include <fmt/format.h>

#include <deque>
#include <map>

#include "Monsters.h"
#include "combat/Shots.h"
#include "data/AlterTypes.h"
#include "data/MonsterTypes.h"
#include "enemies/EnemyProjectile.h"
#include "enemies/SummonEnemy.h"
#include "world/Box.h"
#include "world/Danger.h"

// What the player reads before he is struck, and that it is enough.
namespace {

using Type = SpawnEnemyType;

class BlowTest : public MonsterTest {
protected:
    void SetUp() override {
        MonsterTest::SetUp();
        hero.ShieldRate = 0;
        hero.MaxHP = 1000000;
        hero.SetHP(1000000);
    }

    // The room from above: # will be struck, . will not.
    static std::string Picture(const std::vector<NodeRef>& cells) {
        std::string picture;
        for (int y = 6; y >= 0; --y) {
            for (int x = 0; x < 7; ++x) picture += std::ranges::any_of(cells, [&](auto& cell) { return cell->x == x && cell->y == y; }) ? '#' : '.';
            picture += ' ';
        }
        return picture;
    }
    static std::string Announced() {
        std::vector<NodeRef> cells;
        for (auto& danger : Danger::All()) cells.push_back(danger.cell);
        return Picture(cells);
    }
    void PlaceHero(Vec2 cell) {
        hero.TryTransferNodeOccupancy(arena.At(static_cast<int>(cell.x), static_cast<int>(cell.y)));
        hero.ThisObject().Position(cell);
    }

    // Leaves cells that will be struck, as a person does: 0.3 s to see it, 0.35 s for a step, the shortest way.
    void Answer(float delta) {
        constexpr float sees = 0.3f, step = 0.35f;
        if (onTheWay > 0) {
            onTheWay = std::max(onTheWay - delta, 0.0f);
            hero.ThisObject().Position(hero.ThisNode->position + (from - hero.ThisNode->position) * (onTheWay / step));
            return;
        }
        seen = Danger::IsAt(hero.ThisNode->position) ? seen + delta : 0;
        if (seen < sees) return;
        std::map<NodeRef, NodeRef> first;  // step towards it
        for (std::deque<NodeRef> open{hero.ThisNode}; !open.empty(); open.pop_front()) {
            const NodeRef cell = open.front();
            if (cell != hero.ThisNode && !Danger::IsAt(cell->position)) {
                from = hero.ThisNode->position;
                onTheWay = step;
                hero.TryTransferNodeOccupancy(first[cell]);
                return;
            }
            for (auto [dx, dy] : {std::pair{0, 1}, {-1, 0}, {1, 0}, {0, -1}})
                if (NodeRef next = cell->GetNode(dx, dy); next && next->tile->IsEmptyTile() && !first.contains(next)) {
                    first[next] = cell == hero.ThisNode ? next : first[cell];
                    open.push_back(next);
                }
        }
    }

    // How often he is hit in so many seconds.
    int HitsIn(double seconds, bool answers) {
        int hits = 0;
        for (const double end = Clock::time + seconds; Clock::time < end;) {
            const int before = hero.HP();
            arena.Pass(0.02);
            hits += hero.HP() < before;
            if (answers) Answer(0.02f);
        }
        return hits;
    }

    float seen = 0, onTheWay = 0;
    Vec2 from;
};

TEST_F(BlowTest, StrikesWhatItShows) {
    struct Case { Type type; Vec2 from; const char* cells; } cases[] = {
        {Type::Ghoul, {3, 4}, "....... ....... ....... ...#... ....... ....... ....... "},
        {Type::Golem, {3, 4}, "....... ...#... ..#.#.. ...#... ....... ....... ....... "},
        {Type::Thanatos, {3, 4}, "....... ..###.. ..#.#.. ..###.. ....... ....... ....... "},
        {Type::ChaosGolem, {3, 4}, "...#... ...#... .##.##. ...#... ...#... ....... ....... "},
        {Type::SpiritBreaker, {3, 4}, "....... ....... ....... ..###.. ..###.. ....... ....... "},
        {Type::SpiritBreaker, {4, 3}, "....... ....... ..##... ..##... ..##... ....... ....... "},
        {Type::AbyssBringer, {3, 6}, "....... ....... ....... ...#... ....... ....... ....... "},
        {Type::DarkMage, {3, 6}, "....... ...#... ...#... ...#... ...#... ...#... ...#... "},
        {Type::CurseMage, {3, 6}, "....... ..###.. .#.#.#. #..#..# ...#... ...#... ...#... "}};
    for (auto& test : cases) {
        Monster& monster = Put(test.type, test.from);
        for (double waited = 0; waited < 5 && !monster.fight.IsRunning(); waited += 0.02) arena.Pass(0.02);
        EXPECT_EQ(Announced(), test.cells) << Name(test.type);
        arena.pools.PushToPool(&monster.ThisObject());
        EXPECT_TRUE(Danger::All().empty());
    }
}

// Who breaks a pot can flee to where it stood.
TEST_F(BlowTest, ShowsWhatItStrikesUnderAPot) {
    arena.At(2, 4)->tile->SetTrigger(TileTrigger::Obstacle, &Object::Make("Column"));
    Object& pot = Object::Make("Pot");
    pot.Add<DestroyObstacle>();
    arena.At(2, 3)->tile->SetTrigger(TileTrigger::Obstacle, &pot);
    Monster& thanatos = Put(Type::Thanatos, {3, 4});
    for (double waited = 0; waited < 5 && !thanatos.fight.IsRunning(); waited += 0.02) arena.Pass(0.02);
    EXPECT_EQ(Announced(), "....... ..###.. ....#.. ..###.. ....... ....... ....... ");
}

TEST_F(BlowTest, ACageBurstsOnce) {
    const char* around = "....... ..###.. ..#.#.. ..###.. ....... ....... ....... ";
    for (bool isSlain : {false, true}) {
        Monster& cage = Put(Type::DeathCage, {3, 4});
        if (isSlain) cage.HP(0);
        for (double waited = 0; waited < 5 && Danger::All().empty(); waited += 0.02) arena.Pass(0.02);
        std::string shown = Announced();
        EXPECT_EQ(shown.replace(19, 1, "."), around) << isSlain;  // a slain one's own cell is free
        if (isSlain) EXPECT_EQ(HitsIn(0.9, false), 0) << "time to end his own blow, and to leave";
        EXPECT_EQ(HitsIn(3, false), 1) << isSlain;
        EXPECT_TRUE(room.enemyList.empty() && !cage.ThisObject().ActiveSelf() && !cage.IsImmotal);
        EXPECT_TRUE(arena.At(3, 4)->tile->IsEmptyTile());
        arena.pools.ReturnInactiveCombatEnemies();
    }
    // Pushed away in the middle of it, it can be harmed again.
    Monster& cage = Put(Type::DeathCage, {3, 4});
    for (double waited = 0; waited < 5 && !cage.IsImmotal; waited += 0.02) arena.Pass(0.02);
    ASSERT_TRUE(cage.IsImmotal);
    cage.ForceMove(arena.At(3, 5));
    arena.Pass(0.02);
    EXPECT_FALSE(cage.IsImmotal);
}

// It lands where it was announced, and there it stays red until then.
TEST_F(BlowTest, APushEndsNoBlowThatHasBegun) {
    Monster& ghoul = Put(Type::Ghoul, {3, 4});
    for (double waited = 0; waited < 5 && !ghoul.thisAnimator->GetBool("Attack"); waited += 0.02) arena.Pass(0.02);
    ghoul.ForceMove(arena.At(3, 5));
    EXPECT_EQ(HitsIn(0.2, false), 0);
    EXPECT_TRUE(Danger::IsAt(hero.ThisNode->position));
    EXPECT_EQ(HitsIn(0.2, false), 1);
}

TEST_F(BlowTest, OneInTenBlowsOfAGargoyleTurnsToStone) {
    hero.MaxHP = 10000000, hero.SetHP(10000000);
    for (Type type : {Type::Gagoyle, Type::DarkGagoyle}) {
        Monster& gargoyle = Put(type, {3, 4});
        int hits = 0, stones = 0;
        for (; hits < 300; stones += hero.Stone, hero.Stone = false) hits += HitsIn(0.2, false);
        EXPECT_NEAR(stones, type == Type::Gagoyle ? 30 : 0, type == Type::Gagoyle ? 15 : 0) << Name(type);
        arena.pools.PushToPool(&gargoyle.ThisObject());
    }
}

TEST_F(BlowTest, ThornsOnlyReachWhoIsClose) {
    Bless(AlterType::Thorn);
    for (auto [type, isPricked] : {std::pair{Type::Ghoul, true}, {Type::DarkMage, false}, {Type::RoyalWizard, false}, {Type::AbyssPlant, false}}) {
        Monster& monster = Put(type, {3, 6});
        const int health = monster.HP();
        int hits = 0;
        for (int i = 0; i < 500 && hits == 0; ++i) hits = HitsIn(0.02, false);
        EXPECT_EQ(hits, 1);
        EXPECT_EQ(monster.HP() < health, isPricked) << Name(type);
        arena.pools.PushToPool(&monster.ThisObject());
    }
}

// Over walls and at any angle, but not at who stands on a trap.
TEST_F(BlowTest, WizardsThrowAtWhomTheySee) {
    struct Case { const char* name; Vec2 from; bool isTrap, throws; } cases[] = {
        {"aslant", {6, 6}, false, true}, {"behind a wall", {3, 6}, false, true}, {"on a trap", {3, 6}, true, false}, {"too far", {3, 0}, false, false}};
    for (float x : {2.0f, 3.0f, 4.0f, 5.0f}) arena.At(static_cast<int>(x), 5)->tile->TileType = TileType::Wall;
    for (auto& test : cases) {
        PlaceHero(test.from.y == 0 ? Vec2{3, 6} : Vec2{3, 3});
        hero.ThisNode->tile->TileTrigger = test.isTrap ? TileTrigger::Thorn : TileTrigger::Empty;
        Monster& wizard = PutWalker(Type::RoyalWizard, test.from);
        hero.isHide = false;
        wizard.MoveSpeed = 0.001f;  // it stays there
        bool throws = false;
        for (int i = 0; i < 200; ++i, arena.Pass(0.02)) throws = throws || wizard.fight.IsRunning();
        EXPECT_EQ(throws, test.throws) << test.name;
        hero.ThisNode->tile->TileTrigger = TileTrigger::Empty;
        arena.pools.PushToPool(&wizard.ThisObject());
    }
}

// Whoever stands behind a column is safe from shots, and so is the monster.
TEST_F(BlowTest, ColumnsGiveCover) {
    Monster& mage = Put(Type::DarkMage, {3, 6});
    EXPECT_GT(HitsIn(10, false), 1);
    Object& column = Object::Make("Column");
    arena.At(3, 5)->tile->SetTrigger(TileTrigger::Obstacle, &column);
    arena.Pass(1);  // what flies already
    mage.Daze(100);
    mage.Direction(Direction::Down);
    auto& gun = *mage.ThisObject().FindBelow<EnemyAttackFire>();
    int hits = 0;
    for (int i = 0; i < 5; ++i, hits += HitsIn(1, false)) gun.Fire();
    EXPECT_EQ(hits, 0);
    EXPECT_TRUE(Danger::All().empty());

    const int health = mage.HP();
    auto shoot = [&] { Shoot(Projectiles::Projectile_Slug, hero.ThisNode, Direction::Up, {}), arena.Pass(1); };
    shoot();
    EXPECT_EQ(mage.HP(), health);
    column.name = "Pot";
    column.Add<DestroyObstacle>();
    shoot();
    EXPECT_EQ(mage.HP(), health) << "it breaks the pot";
    shoot();
    EXPECT_LT(mage.HP(), health);
    const int left = mage.HP();
    arena.Pass(1);  // it flashes, and would feel nothing
    arena.At(3, 5)->tile->SetTrigger(TileTrigger::Door, &Object::Make("Door"));
    shoot();
    EXPECT_EQ(mage.HP(), left) << "a door ends it, as the wall does";
}

// Who leaves such cells in time isn't struck, and who stands still is.
TEST_F(BlowTest, IsFair) {
    for (Type type : Kinds<Type>()) {
        if (!Assets::Exists(fmt::format("Enemies/{}", Name(type))) || type == Type::GoldenGhoul) continue;
        Monster& monster = Put(type, {3, 6});
        WakeIfMimic(monster);
        const std::string name(Name(type));
        const bool strikes = type != Type::ChildTreant && type != Type::WillOfVoid && name.find("Box") == name.npos;
        EXPECT_GE(HitsIn(20, false), type == Type::DeathCage ? 1 : strikes ? 2 : 0) << name;
        EXPECT_LE(HitsIn(60, true), 1) << name;
        arena.pools.PushToPool(&monster.ThisObject());
        PlaceHero({3, 3});
        arena.Pass(0.1);
    }
}

}  // namespace
