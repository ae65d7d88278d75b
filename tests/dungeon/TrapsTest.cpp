#include <fmt/format.h>

#include "Camp.h"
#include "combat/Bless.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/SynergyTypes.h"
#include "dungeon/FloorTraps.h"
#include "dungeon/Tile.h"
#include "dungeon/Trap_DropFloor.h"
#include "dungeon/Trap_Fire.h"
#include "enemies/Enemy.h"
#include "engine/Asset.h"
#include "meta/Infomation.h"
#include "world/ObjectPoolManager.h"

namespace {

class TrapsTest : public testing::Test {
protected:
    template <class T>
    Ref<T> Lay(const char* kind, int x, int y) {
        Object& trap = Assets::Template(std::string("Dungeon/") + kind).CopyInactive(&camp.Room().RuntimeObjectRoot());
        trap.Position({static_cast<float>(x), static_cast<float>(y)});
        return trap.Find<T>();
    }
    static void Wake(const Ref<TrapRuntimeBehaviour>& trap) { trap->ThisObject().SetActive(true); }
    Ref<Enemy> Monster(int x, int y) {
        auto slime = services.ObjectPools->PopFromPool(SpawnEnemyType::Slime, {static_cast<float>(x), static_cast<float>(y)}, &camp.Room().ThisObject())->Find<Enemy>();
        slime->MaxHP = 100;
        slime->SetHP(100);
        slime->Frozen = true;
        return slime;
    }

    Camp camp;
    Player& hero = camp.Hero();
    BuffDebuffManager& buffs = *services.Buffs;
};

}  // namespace

TEST_F(TrapsTest, SpikesComeInTurn) {
    auto spikes = Lay<Trap_Thorn>("Thorn", 4, 2), others = Lay<Trap_Thorn>("Thorn", 2, 2);
    camp.Stand(4, 2);
    hero.SetShield(0);
    const int hp = hero.HP();
    Wake(spikes);
    Wake(others);
    auto slime = Monster(2, 2);
    camp.play.Wait(2.9);
    EXPECT_EQ(hero.HP(), hp);
    camp.play.Wait(0.2);
    EXPECT_EQ(hero.HP(), hp - 1) << "after a rest of two seconds and a warning of one";
    EXPECT_EQ(slime->HP(), 90) << "monsters feel it ten times";
    EXPECT_EQ(services.Progression->BeHit, "Thorn");
    camp.play.Wait(3.3);
    EXPECT_EQ(hero.HP(), hp - 1);
    camp.Stand(4, 1);
    camp.play.Wait(0.4);  // they are out again
    camp.Stand(4, 2);
    camp.play.Wait(0.1);
    EXPECT_EQ(hero.HP(), hp - 2) << "whoever steps into them is hurt at once";

    Bless(AlterType::StoneBoots);
    camp.play.Wait(4);
    EXPECT_EQ(hero.HP(), hp - 2);
}

// His body still hops off them when they come.
TEST_F(TrapsTest, SpikesSpareWhoHasLeftTheirCell) {
    auto spikes = Lay<Trap_Thorn>("Thorn", 4, 2);
    camp.Stand(4, 2);
    hero.SetShield(0);
    const int hp = hero.HP();
    Wake(spikes);
    camp.play.Wait(2.9).Key("Up").Wait(0.2);
    EXPECT_TRUE(spikes->AreOut());
    EXPECT_EQ(hero.HP(), hp);
}

TEST_F(TrapsTest, ASawRunsItsRail) {
    auto saw = Lay<Trap_Saw>("Saw", 1, 2);
    saw->sawStartX = 1, saw->sawEndX = 5, saw->sawSpeed = 2;
    camp.Stand(3, 2);
    hero.SetShield(0);
    const int hp = hero.HP();
    Wake(saw);
    auto place = [&] { return saw->ThisObject().Position().x; };
    camp.play.Wait(0.5);
    EXPECT_NEAR(place(), 2, 0.1);
    EXPECT_EQ(hero.HP(), hp);
    camp.play.Wait(0.4);
    EXPECT_EQ(hero.HP(), hp - 1);
    camp.play.Wait(1.3);
    EXPECT_NEAR(place(), 5, 0.01) << "it turns round there";
    camp.play.Wait(1.25);
    EXPECT_NEAR(place(), 3, 0.15);
}

// One comes as another goes, and two stand side by side.
TEST_F(TrapsTest, EachWhoIsTouchedIsHurt) {
    auto spikes = Lay<Trap_Thorn>("Thorn", 4, 3);
    auto saw = Lay<Trap_Saw>("Saw", 1, 2);
    saw->sawStartX = 1, saw->sawEndX = 7, saw->sawSpeed = 4;
    camp.Stand(4, 3);
    hero.SetShield(0);
    const int hp = hero.HP();
    auto follower = Monster(4, 4), neighbour = Monster(3, 2);
    Wake(spikes);
    camp.play.Wait(0.1);
    follower->ThisObject().Position({4, 3.5f});
    camp.play.Wait(0.1);
    camp.Stand(4, 2);
    camp.play.Wait(3);
    EXPECT_EQ(follower->HP(), 90);
    Wake(saw);
    camp.play.Wait(1.5);
    EXPECT_EQ(neighbour->HP(), 90);
    EXPECT_EQ(hero.HP(), hp - 1);
}

TEST_F(TrapsTest, AShellBurstsBesideTheHero) {
    auto shell = Lay<Trap_ThornMonster>("ThornMonster", 4, 2);
    const Ref<Object> object(&shell->ThisObject());
    camp.At(4, 2).SetTrigger(TileTrigger::ThornMonster, object);
    camp.Stand(4, 4);
    hero.SetShield(0);
    const int hp = hero.HP();
    Wake(shell);
    auto slime = Monster(3, 2);
    camp.play.Wait(2);
    EXPECT_EQ(hero.HP(), hp) << "two cells away, it sleeps";
    camp.Stand(5, 3);
    camp.play.Until([&] { return !object; }, 2);
    EXPECT_EQ(hero.HP(), hp - 1);
    EXPECT_EQ(slime->HP(), 90);
    EXPECT_EQ(camp.At(4, 2).TileTrigger, TileTrigger::Empty);
}

TEST_F(TrapsTest, ASpikyStoneHurtsWhoBumpsIntoIt) {
    auto stone = Lay<Trap_ThornStone>("ThornStone", 4, 3);
    Wake(stone);
    camp.At(4, 3).SetTrigger(TileTrigger::ThornStone, &stone->ThisObject());
    camp.Stand(4, 2);
    hero.SetShield(0);
    const int hp = hero.HP();
    camp.play.Key("Up").Wait(0.3);
    EXPECT_EQ(hero.HP(), hp - 1);
    EXPECT_EQ(hero.ThisNode->y, 2);
}

TEST_F(TrapsTest, ARottenFloorLetsThemFall) {
    auto floor = Lay<Trap_DropFloor>("DropFloor", 4, 2), other = Lay<Trap_DropFloor>("DropFloor", 2, 2);
    for (int x : {2, 4}) camp.At(x, 2).TileType = TileType::DropFloor;
    Wake(floor);
    Wake(other);
    Bless(AlterType::BirdFeather);
    camp.Stand(4, 2);
    const Ref<Enemy> slime = Monster(2, 2);
    camp.play.Wait(0.7 + 0.617 - 0.1);
    EXPECT_EQ(camp.At(2, 2).TileType, TileType::DropFloor);
    camp.play.Wait(0.2);
    EXPECT_EQ(camp.At(2, 2).TileType, TileType::Empty);
    EXPECT_FALSE(camp.Room().tileMap->Tile(2, 2)) << "nobody takes it for floor";
    camp.play.Until([&] { return !slime->IsActiveAndEnabled(); }, 3);
    EXPECT_EQ(camp.At(4, 2).TileType, TileType::DropFloor) << "a feather breaks nothing";

    // The room is left while a floor gives way: whoever stood there has gone with it.
    buffs.ClearBuffDebuff();
    camp.Stand(1, 1);
    const Ref<Enemy> late = Monster(4, 2);
    camp.play.Wait(0.9);
    ASSERT_TRUE(floor->IsDrop());
    for (bool isShown : {false, true}) camp.Room().ThisObject().SetActive(isShown);
    camp.play.Wait(0.1);
    EXPECT_FALSE(late->IsActiveAndEnabled());
    EXPECT_EQ(camp.At(4, 2).TileType, TileType::Empty);
}

TEST_F(TrapsTest, AMonsterIsChosenByItsRate) {
    Object& room = camp.Room().ThisObject();
    Object& layer = *room.Child("Trap");  // any layer of the room
    const Object& monsters = *room.Child("Enemy");
    const std::size_t before = monsters.ChildCount();  // the training dummy
    for (int i = 0; i < 300; ++i) {
        Object& place = Object::Make("Place", &layer);
        place.Position({static_cast<float>(i % 7 + 1), static_cast<float>(i / 7 % 8 + 1)});
        place.Add<Trap_RandomEnemy>().enemyTypeList = {{SpawnEnemyType::Slime, 30}, {SpawnEnemyType::Frog, 20}};
    }
    camp.play.Wait(0);
    const auto slimes = std::ranges::count_if(monsters.Children(), [](Object* monster) { return monster->Find<Enemy>()->enemyType == MonsterType::Slime; });
    EXPECT_EQ(monsters.ChildCount() - before, 300);
    EXPECT_NEAR(static_cast<double>(slimes), 90, 30) << "the last one gets what is left";
    EXPECT_FALSE(layer.Child("Place"));
}

// What a hit costs: damage, shield and HP before and after.
TEST_F(TrapsTest, HitsTakeTheShieldFirst) {
    struct Case { int damage, shield, hp, shieldLeft, hpLeft; const char* name; } cases[] = {
        {5, 3, 9, 0, 9, "nothing passes through"}, {2, 3, 9, 1, 9, ""}, {2, 0, 9, 0, 7, ""}};
    auto stone = Lay<Trap_ThornStone>("ThornStone", 4, 3);
    for (auto& hit : cases) {
        hero.SetShield(hit.shield);
        hero.SetHP(hit.hp);
        stone->damage = hit.damage;
        stone->Attack();
        EXPECT_EQ(hero.Shield(), hit.shieldLeft) << hit.name;
        EXPECT_EQ(hero.HP(), hit.hpLeft) << hit.name;
        EXPECT_TRUE(hero.IsBlinkTrap);
        stone->Attack();
        EXPECT_EQ(hero.HP(), hit.hpLeft) << "not twice at once";
        camp.play.Until([&] { return !hero.IsBlinkTrap; }, 5);
    }
}

// What it shoots is spent by whom it meets first, and its line is known before.
TEST_F(TrapsTest, AnArrowTrapShootsBlindly) {
    auto trap = Lay<Trap_Fire>("ArrowTrap", 1, 2);
    trap->direction = {Direction::Right};
    trap->arrowStartDelay = 0.5f;
    camp.At(1, 2).SetTrigger(TileTrigger::ArrowTrap, &trap->ThisObject());
    camp.Stand(6, 2);
    hero.SetShield(0);
    const int hp = hero.HP();
    Wake(trap);
    camp.play.Wait(1.4);
    EXPECT_FALSE(Danger::IsAt({6, 2}));
    camp.play.Wait(0.2);
    EXPECT_TRUE(Danger::IsAt({6, 2})) << "it swells";
    camp.play.Wait(1.2);
    EXPECT_EQ(hero.HP(), hp);
    EXPECT_TRUE(Danger::IsAt({6, 2})) << "it flies";
    camp.play.Wait(0.4);
    EXPECT_EQ(hero.HP(), hp - 1);
    EXPECT_EQ(services.Progression->BeHit, "Arrow");

    Bless(AlterType::BrokenArrow);
    camp.play.Wait(2);
    EXPECT_EQ(hero.HP(), hp - 1);
    auto slime = Monster(3, 2);
    camp.play.Wait(2);
    EXPECT_EQ(slime->HP(), 90);
    services.Buffs->AlterOff(AlterType::BrokenArrow);
    camp.play.Wait(2);
    EXPECT_EQ(slime->HP(), 80);
    EXPECT_EQ(hero.HP(), hp - 1) << "the slime stands before him";

    slime->ThisObject().SetActive(false);
    services.Buffs->ActivateSynergy(SynergyType::MirrorShield);
    const int left = hero.HP();
    camp.play.Wait(2.5);
    EXPECT_EQ(hero.HP(), left) << "he sends it back";
    EXPECT_EQ(services.ObjectPools->CountOut(PoolCategory::TrapProjectile), 0) << "to where it came from";
    services.Buffs->DeactivateSynergy(SynergyType::MirrorShield);
    camp.play.Wait(3);
    EXPECT_LT(hero.HP(), left) << "the next one is the trap's own again";
}

// His body still hops off the line while it flies past.
TEST_F(TrapsTest, AnArrowSparesWhoHasLeftItsLine) {
    auto trap = Lay<Trap_Fire>("ArrowTrap", 1, 2);
    trap->direction = {Direction::Right};
    camp.At(1, 2).SetTrigger(TileTrigger::ArrowTrap, &trap->ThisObject());
    hero.SetShield(0);
    const int hp = hero.HP();
    Wake(trap);
    for (int y : {3, 2}) {
        camp.Stand(4, y);
        hero.ThisObject().Position({4, 2.3f});
        camp.play.Wait(2.5);
        EXPECT_EQ(hero.HP(), hp - (y == 2)) << y;
    }
}

TEST_F(TrapsTest, AnAbyssCubeShootsFourWays) {
    auto cube = Lay<Trap_Fire>("AbyssCube", 4, 3);
    camp.At(4, 3).SetTrigger(TileTrigger::ArrowTrap, &cube->ThisObject());
    camp.Stand(6, 1);
    Wake(cube);
    camp.play.Wait(2.5);
    const bool isWarned = Danger::IsAt({4, 2}) && Danger::IsAt({3, 3}) && Danger::IsAt({5, 3});
    EXPECT_TRUE(isWarned);
    camp.play.Wait(0.6);
    EXPECT_EQ(services.ObjectPools->CountOut(PoolCategory::TrapProjectile), 4);
    camp.play.Wait(1);
    EXPECT_EQ(services.ObjectPools->CountOut(PoolCategory::TrapProjectile), 0) << "walls end them";
}
