#include <gtest/gtest.h>

#include "Monsters.h"
#include "characters/Hits.h"
#include "data/AlterTypes.h"
#include "data/ArcadeTypes.h"
#include "data/BuffData.h"
#include "data/EnemyData.h"
#include "data/ItemTypes.h"
#include "data/LootData.h"
#include "data/MonsterTypes.h"
#include "enemies/EnemyMove.h"
#include "enemies/Enemy_GoldenGhoul.h"
#include "engine/Store.h"
#include "world/Danger.h"
#include "world/Item.h"

namespace {

// ---- Numbers ----

TEST_F(MonsterTest, IsAsStrongAsThePlaceWhereItLives) {
    struct Case {
        const char* name;
        std::function<void()> given;
        int hp, damage;
        float speed;
    } cases[] = {
        {"the first stage", [] {}, 24, 1, 1.1f},
        {"a dice took most of it", [&] { buffs.HeartDiceHP = 99; }, 1, 1, 1.1f},
        {"a level of the dungeon", [&] { dungeonMaster.DungeonLevel(41); }, 82, 3, 1.1f},
        {"which the abyss doesn't know", [&] { dungeonMaster.DungeonLevel(41), grid.selectedStage = 9; }, 24, 1, 1.1f},
        {"the abyss, just before a step", [&] { grid.selectedStage = 9, abyss.AbyssLevel = 39; }, 43, 1, 1.1f * 1.03f},
        {"and on it", [&] { grid.selectedStage = 9, abyss.AbyssLevel = 40; }, 44, 2, 1.1f * 1.04f},
        {"as fast as it gets", [&] { grid.selectedStage = 9, abyss.AbyssLevel = 900; }, 456, 23, 1.1f * 1.5f},
        {"a level counts only there", [&] { abyss.AbyssLevel = 900; }, 24, 1, 1.1f},
        {"a mystic card", [&] { grid.selectedStage = 9, mystic.EnemyHPRate = 2, mystic.EnemyAttackDamage = 1; }, 48, 2, 1.1f},
    };
    const Tuned<EnemyData> numbers("Slime", {.hp = 24, .moveSpeed = 1.1f});
    Monster& slime = Put(SpawnEnemyType::Slime, {1, 1});
    for (auto& test : cases) {
        buffs.ClearBuffDebuff();
        grid.selectedStage = 1, abyss.AbyssLevel = 0;
        mystic.EnemyHPRate = 1, mystic.EnemyAttackDamage = 0, dungeonMaster.DungeonLevel(0);
        test.given();
        slime.Init();
        EXPECT_EQ(slime.HP(), test.hp) << test.name;
        EXPECT_EQ(slime.GetDamage(), test.damage) << test.name;
        EXPECT_FLOAT_EQ(slime.GetMoveSpeed(), test.speed) << test.name;
    }
}

// ---- Damage: 10 points on a monster of 100, with three others in the room ----

TEST_F(MonsterTest, TakesWhatBlessingsMakeOfABlow) {
    struct Case {
        const char* name;
        std::function<void(Enemy&)> given;
        int left, others;
    } cases[] = {
        {"a blow", [](Enemy&) {}, 90, 100},
        {"from behind", [](Enemy& it) { it.IsBackAttacked = true; }, 85, 100},
        {"by a champion", [&](Enemy&) { Bless(SynergyType::Champion); }, 87, 100},
        {"for bosses", [&](Enemy&) { Bless(AlterType::BossDamagePlus); }, 93, 100},
        {"on one", [&](Enemy& it) { Bless(AlterType::BossDamagePlus), it.isBoss = true; }, 87, 100},
        {"for all others", [&](Enemy&) { Bless(AlterType::NormalDamagePlus); }, 87, 100},
        {"on a boss", [&](Enemy& it) { Bless(AlterType::NormalDamagePlus), it.isBoss = true; }, 91, 100},
        {"all bear it together", [&](Enemy&) { Bless(AlterType::JointResponsibility); }, 97, 97},
        {"its likes feel a third", [&](Enemy&) { Bless(AlterType::VoodooDoll); }, 90, 97},
        {"a barrier takes it", [](Enemy& it) { it.abyssBarrior->SetActive(true); }, 100, 100},
        {"between two floors", [&](Enemy&) { arena.game.FloorStart(false); }, 100, 100},
        {"it falls already", [](Enemy& it) { it.IsDrop = true; }, 0, 100},
    };
    for (auto& test : cases) {
        buffs.ClearBuffDebuff();
        arena.game.FloorStart(true);
        std::vector<Monster*> all;
        for (Vec2 cell : {Vec2{1, 1}, {1, 5}, {5, 1}, {5, 5}}) all.push_back(&Put(SpawnEnemyType::Frog, cell));
        for (Monster* frog : all) frog->SetHP(100);
        test.given(*all[0]);
        all[0]->HP(90);
        EXPECT_EQ(all[0]->HP(), test.left) << test.name;
        EXPECT_EQ(all[1]->HP(), test.others) << test.name;
        all[0]->isBoss = all[0]->IsDrop = false;
        arena.game.FloorStart(true);
        for (Monster* frog : all) arena.pools.PushToPool(&frog->ThisObject());
    }
}

// ---- Walking ----

TEST_F(MonsterTest, WalksFromCellToCell) {
    Monster& slime = PutWalker(SpawnEnemyType::Slime, {0, 0});
    EnemyMove& walk = *slime.thisEnemyMove;
    EXPECT_EQ(walk.GetPathCount(arena.At(0, 1)), 2) << "both ends count";
    EXPECT_EQ(walk.GetPathCount(arena.At(0, 0)), 0);
    ASSERT_TRUE(walk.Find(arena.At(0, 3)));
    EXPECT_FALSE(walk.Find(arena.At(3, 0))) << "it walks already";
    EXPECT_EQ(slime.ThisNode, arena.At(0, 1)) << "the cell is taken before the body gets there";
    EXPECT_EQ(arena.At(0, 0)->tile->ActiveCharacter(), nullptr);
    arena.Pass(0.9);
    EXPECT_EQ(slime.ThisNode, arena.At(0, 1)) << "0.5 s for the step, 0.5 s of rest";
    arena.Pass(0.2);
    EXPECT_EQ(slime.ThisNode, arena.At(0, 2));
    slime.Stun = true;
    arena.Pass(3);
    EXPECT_EQ(slime.ThisNode, arena.At(0, 2)) << "stunned";
}

TEST_F(MonsterTest, StopsAfterTheStepThatRuns) {
    Monster& slime = PutWalker(SpawnEnemyType::Slime, {0, 0});
    slime.thisEnemyMove->Find(arena.At(0, 3));
    slime.thisEnemyMove->StopMove();
    arena.Pass(0.96);
    EXPECT_EQ(slime.ThisNode, arena.At(0, 1));
    EXPECT_FALSE(slime.thisEnemyMove->Finish());
    arena.Pass(0.08);
    EXPECT_TRUE(slime.thisEnemyMove->Finish());
}

TEST_F(MonsterTest, TurnsBackWhereSomebodyStands) {
    arena.Place({0, 1}, 10);
    Monster& slime = PutWalker(SpawnEnemyType::Slime, {0, 0});
    EXPECT_TRUE(slime.thisEnemyMove->Find(arena.At(0, 1)));
    EXPECT_EQ(slime.ThisNode, arena.At(0, 0));
    arena.Pass(0.55);
    EXPECT_TRUE(slime.thisEnemyMove->Finish());
}

TEST_F(MonsterTest, FrogsLeapTwiceBeforeTheyRest) {
    Monster& frog = PutWalker(SpawnEnemyType::Frog, {0, 0});
    frog.thisEnemyMove->Find(arena.At(0, 5));
    std::vector<int> rows;
    arena.Pass(0.1);
    for (int i = 0; i < 6; ++i, arena.Pass(0.5)) rows.push_back(frog.ThisNode->y);
    EXPECT_EQ(rows, (std::vector{1, 2, 2, 3, 4, 4}));
}

// ---- Its mind ----

TEST_F(MonsterTest, ClosesInAndStrikesTheCellWhereHeStood) {
    hero.SetHP(14);
    Monster& slime = Put(SpawnEnemyType::Slime, {3, 5});
    auto struckWithin = [&](double seconds) {
        const int before = hero.HP();
        for (; seconds > 0 && hero.HP() == before; seconds -= 0.02) arena.Pass(0.02);
        return hero.HP() < before;
    };
    hero.ShieldRate = 0;
    EXPECT_TRUE(struckWithin(5));
    EXPECT_EQ(slime.ThisNode, arena.At(3, 4));
    EXPECT_EQ(profile.BeHit, "Slime");

    // He steps aside while it winds up.
    const NodeRef home = hero.ThisNode;
    for (double waited = 0; waited < 5 && !slime.fight.IsRunning(); waited += 0.02) arena.Pass(0.02);
    arena.Pass(0.5);
    while (slime.fight.IsRunning()) arena.Pass(0.02);
    while (!slime.fight.IsRunning()) arena.Pass(0.02);
    EXPECT_EQ(slime.AttackNode, std::vector{home});
    hero.TryTransferNodeOccupancy(arena.At(2, 3));
    hero.ThisObject().Position({2, 3});
    EXPECT_FALSE(struckWithin(1.2));

    // Stunned while it winds up, it never strikes.
    while (!slime.fight.IsRunning()) arena.Pass(0.02);
    slime.Stun = true;
    arena.Pass(0.04);
    EXPECT_FALSE(slime.fight.IsRunning());
    EXPECT_FALSE(struckWithin(2));

    // Slain while it winds up, nothing is announced any more.
    slime.Stun = false;
    while (!slime.fight.IsRunning()) arena.Pass(0.02);
    EXPECT_TRUE(Danger::IsAt(slime.AttackNode.at(0)->position));
    slime.HP(0);
    arena.Pass(0.04);
    EXPECT_TRUE(Danger::All().empty());
}

TEST_F(MonsterTest, LosesSightOfWhoHides) {
    Monster& slime = Put(SpawnEnemyType::Slime, {3, 5});
    hero.isHide = true;
    const int before = hero.HP();
    arena.Pass(12);
    EXPECT_EQ(hero.HP(), before);
    const Vec2 away = slime.ThisNode->position - slime.initPosition;
    EXPECT_LE(std::max(std::abs(away.x), std::abs(away.y)), 2) << "it wanders around its home";
}

TEST_F(MonsterTest, TakesNoStepWhileFrozen) {
    hero.isHide = true;
    for (int i = 0; i < 50; ++i) {
        Monster& slime = Put(SpawnEnemyType::Slime, {0, 0});  // it often looks for another way from there
        arena.Pass(1.2 + 0.02 * i);
        slime.Freeze(1);
        const NodeRef place = slime.ThisNode;
        arena.Pass(0.9);
        EXPECT_EQ(slime.ThisNode, place) << i;
        arena.pools.PushToPool(&slime.ThisObject());
    }
}

TEST_F(MonsterTest, ShootsAlongARow) {
    hero.ShieldRate = 0;
    Monster& mage = Put(SpawnEnemyType::DarkMage, {3, 6});
    const int before = hero.HP();
    for (double waited = 0; waited < 6 && hero.HP() == before; waited += 0.02) arena.Pass(0.02);
    EXPECT_LT(hero.HP(), before);
    EXPECT_GE(Distance(mage.ThisNode->position, {3, 3}), 2);

    Bless(SynergyType::MirrorShield);
    arena.Pass(2);  // what flies already
    const int left = hero.HP(), health = mage.HP();
    arena.Pass(8);
    EXPECT_EQ(hero.HP(), left);
    EXPECT_LT(mage.HP(), health) << "its own shots come back";
    buffs.DeactivateSynergy(SynergyType::MirrorShield);
    arena.Pass(8);
    EXPECT_LT(hero.HP(), left) << "and then no more";
}

TEST_F(MonsterTest, SparesWhoWearsItsFace) {
    struct Case { SpawnEnemyType type; AlterType mask; } cases[] = {
        {SpawnEnemyType::Ghoul, AlterType::GhoulMask}, {SpawnEnemyType::Skelleton, AlterType::SkeletonMask}};
    for (auto& test : cases) {
        Monster& monster = Put(test.type, {3, 5});
        auto strikes = [&] {
            bool struck = false;
            for (int i = 0; i < 400; ++i, arena.Pass(0.02)) struck = struck || monster.fight.IsRunning();
            return struck;
        };
        Bless(test.mask);
        EXPECT_FALSE(strikes()) << monster.ThisObject().name;
        buffs.AlterOff(test.mask);
        EXPECT_TRUE(strikes()) << monster.ThisObject().name;
        arena.pools.PushToPool(&monster.ThisObject());
    }
}

// ---- What is left of it ----

TEST_F(MonsterTest, LeavesItsYoungBehind) {
    Monster& slime = Put(SpawnEnemyType::Slime, {0, 0});
    slime.HP(-5), slime.SetHP(0);
    arena.pools.PushAllMapObjects();           // he steps out for a moment
    ASSERT_EQ(room.enemyList.size(), 2u) << "the room isn't won yet";
    for (auto& baby : std::vector(room.enemyList)) {
        EXPECT_EQ(baby->MaxHP, RecordOf<EnemyData>("BabySlime").hp);
        EXPECT_EQ(Distance(baby->ThisNode->position, {0, 0}), 1);
        baby->HP(0);
    }
    EXPECT_TRUE(room.enemyList.empty());
    EXPECT_EQ(arena.game.stageKill, 1) << "the young don't count";
    arena.Pass(2);
    EXPECT_FALSE(slime.ThisObject().ActiveSelf());

    slime.SetHP(3);
    arena.pools.ReturnInactiveCombatEnemies();
    arena.Pass(0.1);
    Monster* again = nullptr;
    for (int i = 0; i < 100 && again != &slime; ++i) again = &Put(SpawnEnemyType::Slime, {5, 5});
    ASSERT_EQ(again, &slime) << "it comes from the pool";
    EXPECT_EQ(again->HP(), again->Data().hp);
    EXPECT_EQ(again->initPosition, (Vec2{5, 5})) << "and has another home";
}

// Its slime crawls out first, so that nothing is won, and paid for, twice.
TEST_F(MonsterTest, IsTheLastOneOnlyWithoutASlime) {
    room.mapType = MapType::MapStage;
    Bless(AlterType::Jelly, AlterType::Pocket);
    const int most = buffs.Data().maxAcquireGold;
    int slimes = 0;
    for (int i = 0; i < 60; ++i) {
        const int before = arena.profile.Gold();
        Put(SpawnEnemyType::Frog, {0, 0}).HP(0);
        EXPECT_EQ(arena.profile.Gold() > before, room.enemyList.empty());
        for (auto& slime : std::vector(room.enemyList)) slime->HP(0), ++slimes;
        EXPECT_GT(arena.profile.Gold(), before);
        EXPECT_LE(arena.profile.Gold(), before + most);
        arena.Pass(2);
    }
    EXPECT_GT(slimes, 0);
}

TEST_F(MonsterTest, DiesOnceWhileItFalls) {
    Monster& slime = Put(SpawnEnemyType::Frog, {0, 0});
    slime.IsDrop = true;
    for (int hit = 0; hit < 2; ++hit) slime.HP(slime.HP() - 1);
    EXPECT_EQ(arena.game.stageKill, 1);
}

TEST_F(MonsterTest, DropsByItsRates) {
    const std::vector<DropItems> table{{DropItem::Gold, 30}, {DropItem::Heart, 50}, {DropItem::SilverKey, 40}};
    std::map<DropItem, int> drawn;
    int nothing = 0;
    for (int i = 0; i < 10000; ++i)
        if (auto entry = Loot::Draw(table)) ++drawn[entry->item];
        else ++nothing;
    EXPECT_NEAR(drawn[DropItem::Gold], 3000, 150);
    EXPECT_NEAR(drawn[DropItem::Heart], 5000, 150);
    EXPECT_EQ(drawn[DropItem::SilverKey], 0) << "what lies beyond 100 never drops";
    EXPECT_NEAR(nothing, 2000, 150);

    struct Case {
        const char* name;
        std::function<void()> given;
        DropItem item;
        int count;
        std::vector<std::pair<ItemType, int>> items;
    } cases[] = {
        {"gold", [] {}, DropItem::Gold, 10, {{ItemType::Gold, 10}}},
        {"known by its book", [&] { arena.book.monsterExperience[MonsterType::Slime] = 50; }, DropItem::Gold, 5, {{ItemType::Gold, 8}}},
        {"a spoon", [&] { Bless(SynergyType::GoldSpoon); }, DropItem::Gold, 10, {}},
        {"a heart's place", [] {}, DropItem::HeartSlot, 7, {{ItemType::HeartSlot, 2}}},
        {"what the stage is made of", [&] { grid.selectedStage = 3; }, DropItem::MonsterEssenceCurStage, 1, {{ItemType::MonsterEssence3, 1}}},
        {"made gold", [&] { Bless(AlterType::Alchemy); }, DropItem::MonsterEssence3, 1, {{ItemType::Gold, 10}}},
        {"none in a rage", [&] { arena.arcade.played = ArcadeMode::RageModePalace; }, DropItem::MonsterEssence3, 1, {}},
        {"gold then, a tenth", [&] { arena.arcade.played = ArcadeMode::RageModePalace; }, DropItem::Gold, 57, {{ItemType::Gold, 5}}},
        {"waves leave shards only", [&] { arena.arcade.played = ArcadeMode::EnemyWave; }, DropItem::Heart, 1, {}},
    };
    Monster& slime = Put(SpawnEnemyType::Slime, {0, 0});
    for (auto& test : cases) {
        buffs.ClearBuffDebuff();
        grid.selectedStage = 1;
        arena.arcade.played = ArcadeMode::Total;
        arena.book.monsterExperience[MonsterType::Slime] = 0;
        test.given();
        slime.ItemDrop(test.item, test.count, test.count);
        std::vector<std::pair<ItemType, int>> items;
        for (auto& item : Objects::All<Item>())
            if (item->ThisObject().IsActive()) items.emplace_back(item->itemType, item->itemValue);
        EXPECT_EQ(items, test.items) << test.name;
        arena.pools.PushAll(PoolCategory::Item);
    }
}

TEST_F(MonsterTest, GoldenGhoulsFleeWithTheirWounds) {
    auto hp = [] { return Store::GetInt("GoldenGhoulHP"); };
    Monster& first = Put(SpawnEnemyType::GoldenGhoul, {5, 5});
    const int whole = first.HP();
    arena.Pass(12);
    EXPECT_TRUE(first.ThisObject().IsActive());  // nobody has hit it
    first.HP(first.HP() - 40);
    EXPECT_EQ(hp(), whole - 40);
    EXPECT_FLOAT_EQ(first.MoveSpeed, first.Data().moveSpeed * 2);
    arena.Pass(6);
    first.HP(first.HP() - 40);  // wins it no time
    Bless(AlterType::Pocket);
    const int purse = profile.Gold();
    arena.Pass(6);
    EXPECT_FALSE(first.ThisObject().IsActive());
    EXPECT_GT(profile.Gold(), purse) << "it leaves a room that is won";

    Monster& second = Put(SpawnEnemyType::GoldenGhoul, {5, 5});
    EXPECT_EQ(second.HP(), whole - 80);
    Bless(AlterType::JointResponsibility);
    Monster& frog = Put(SpawnEnemyType::Frog, {1, 1});
    second.HP(whole - 100);
    EXPECT_EQ(second.HP(), whole - 90);
    EXPECT_EQ(frog.HP(), frog.MaxHP) << "nobody bears the other half";
    arena.game.selectedPlayerType = PlayerType::Dwarf;
    second.abyssBarrior->SetActive(true);
    second.HP(1);
    EXPECT_EQ(second.HP(), whole - 90) << "not even a dwarf breaks through its barrier";
    arena.game.selectedPlayerType = hero.playerType;
    buffs.AlterOff(AlterType::JointResponsibility);
    arena.pools.PushAll(PoolCategory::Item);
    for (int x : {4, 5, 6}) arena.At(x, 6)->tile->SetTrigger(TileTrigger::Alter, nullptr);
    second.HP(0);
    EXPECT_FALSE(Store::Has("GoldenGhoulHP"));
    arena.Pass(2);
    int gold = 0;
    for (auto& item : Objects::All<Item>()) {
        if (!item->ThisObject().IsActive()) continue;
        gold += item->itemValue;
        EXPECT_LT(item->ThisObject().Position().y, 5.5f) << "nobody could fetch it there";
    }
    EXPECT_EQ(gold, 3000);
}

}  // namespace
