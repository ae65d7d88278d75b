#include <fmt/format.h>

#include "Camp.h"
#include "combat/Bless.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/BuffData.h"
#include "data/ItemTypes.h"
#include "data/MonsterTypes.h"
#include "dungeon/Tile.h"
#include "enemies/Enemy.h"
#include "engine/Asset.h"
#include "flow/ArcadeManager.h"
#include "meta/AlterManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "world/Box.h"
#include "world/EventTokenManager.h"
#include "world/Item.h"
#include "world/Loot.h"
#include "world/ObjectPoolManager.h"

namespace {

class ItemTest : public testing::Test {
protected:
    Ref<Item> Drop(ItemType type, int value, Vec2 place) { return pools.SpawnItem(place, &camp.Room().RuntimeObjectRoot(), type, value); }
    static bool IsThere(const Ref<Item>& item) { return item->ThisObject().IsActive(); }

    Camp camp;
    Player& hero = camp.Hero();
    ObjectPoolManager& pools = *services.ObjectPools;
    BuffDebuffManager& buffs = *services.Buffs;
    Infomation& profile = *services.Progression;
    InventoryManager& inventory = *services.Inventory;
};

}  // namespace

TEST_F(ItemTest, HopsLandsAndIsTakenOnce) {
    camp.Stand(2, 2);
    const int gold = profile.Gold();
    auto item = Drop(ItemType::Gold, 7, {2, 2});
    camp.play.Wait(0.2);
    EXPECT_GT(item->itemIcon->ThisObject().LocalPosition().y, 1) << "in the air";
    EXPECT_EQ(profile.Gold(), gold) << "out of reach";
    camp.play.Wait(0.3);
    EXPECT_EQ(profile.Gold(), gold + 7);
    EXPECT_FALSE(IsThere(item));
    EXPECT_TRUE(camp.Room().itemList.empty());
}

TEST_F(ItemTest, ServesByItsKind) {
    using enum ItemType;
    struct Case {
        ItemType type;
        int value;
        const char* name;
        std::function<void()> given;
        std::function<double()> asked;
        double change;
    };
    auto hp = [&] { return double(hero.HP()); };
    auto count = [&](InventoryItemType item) { return [this, item] { return double(inventory.GetItemCount(item)); }; };
    auto keys = [&](LockType lock) { return [this, lock] { return double(inventory.Key()[static_cast<std::size_t>(lock)]); }; };
    auto wounded = [&] { hero.SetHP(hero.GetMaxHP() - 1); };
    const Case cases[] = {
        {Heart, 1, "heals", [&] { hero.SetHP(3); }, hp, 1},
        {Heart, 2, "up to the maximum", wounded, hp, 1},
        {Heart, 2, "not for one who has sworn it off", [&] { wounded(), Bless(SynergyType::PhoenixFeather); }, hp, 0},
        {HeartSlot, 2, "more room, and filled", [&] { buffs.ClearBuffDebuff(), hero.SetHP(3); }, hp, 1},
        {HeartSlot, 2, "for good", [] {}, [&] { return double(hero.MaxHP); }, 1},
        {HeartSlot, 2, "a pledge turns it into strength", [&] { Bless(AlterType::DevilPledge); }, [&] { return double(buffs.GetAttackDamage()); }, 1},
        {LifeLeaves, 1, "heal", [&] { buffs.ClearBuffDebuff(), hero.SetHP(3); }, hp, double(buffs.Data().lifeLeavesHP)},
        {Heart, 1, "a blessing adds a shield", [&] { Bless(SynergyType::PurpleHeart); }, [&] { return double(hero.Shield()); }, 1},
        {BronzeKey, 3, "", [&] { buffs.ClearBuffDebuff(); }, keys(LockType::Bronze), 3},
        {SilverKey, 1, "", [] {}, keys(LockType::Silver), 1},
        {GoldKey, 1, "", [] {}, keys(LockType::Gold), 1},
        {RoyalKey, 1, "", [] {}, keys(LockType::Royal), 1},
        {Shoes, 10, "a tenth faster", [] {}, [&] { return std::round(buffs.PlusMoveSpeedRate * 100); }, 10},
        {MonsterEssence3, 2, "", [] {}, count(InventoryItemType::MonsterEssence3), 2},
        {Hourglass, 1, "", [] {}, count(InventoryItemType::Hourglass), 1},
        {SkinToken, 4, "", [] {}, count(InventoryItemType::SkinToken), 4},
        {Chaosshard, 5, "", [] {}, count(InventoryItemType::Chaosshard), 5},
        {FallToken, 2, "", [] {}, count(InventoryItemType::FallToken), 2},
        {PhotonCore, 1, "", [] {}, count(InventoryItemType::PhotonCore), 1},
        {AbyssEssence, 1, "", [] {}, [&] { return double(profile.playerAbyssExperience[hero.playerType]); }, 30},
        {WaveShard, 3, "", [] {}, [] { return double(services.Arcade->waveShardCount); }, 3},
        {SpiritCore, 1, "nothing yet", [] {}, count(InventoryItemType::SpiritCore), 0},
    };
    camp.Stand(2, 2);
    for (auto& item : cases) {
        SCOPED_TRACE(fmt::format("{} {}", Name(item.type), item.name));
        item.given();
        const double before = item.asked();
        auto dropped = Drop(item.type, item.value, {2, 2});
        camp.play.Wait(0.5);
        EXPECT_EQ(item.asked() - before, item.change);
        EXPECT_FALSE(IsThere(dropped));
    }
}

TEST_F(ItemTest, FliesToTheHeroWhenItIsDear) {
    camp.Stand(1, 1);
    auto shard = Drop(ItemType::Chaosshard, 1, {6, 6}), gold = Drop(ItemType::Gold, 1, {6, 7});
    camp.play.Wait(1.5);
    EXPECT_TRUE(IsThere(shard)) << "after two seconds";
    camp.play.Wait(4);
    EXPECT_FALSE(IsThere(shard));
    EXPECT_TRUE(IsThere(gold));

    Bless(AlterType::Magnet);
    auto more = Drop(ItemType::Gold, 1, {6, 5}), star = Drop(ItemType::DropStar, 1, {5, 5});
    camp.play.Wait(5);
    EXPECT_FALSE(IsThere(more)) << "as soon as it has landed";
    EXPECT_FALSE(IsThere(gold)) << "and what lay there before";
    EXPECT_TRUE(IsThere(star)) << "nothing draws these";

    hero.SetHP(3);
    auto heart = Drop(ItemType::Heart, 1, {3, 1});
    services.Game->FloorStart(false);
    camp.play.Wait(3);
    EXPECT_TRUE(IsThere(heart)) << "it would heal nobody who goes through a door";
    services.Game->FloorStart(true);
    camp.play.Wait(1);
    EXPECT_EQ(hero.HP(), 4);
}

TEST_F(ItemTest, LeavesCellsThatNobodyCanStepOn) {
    camp.Stand(1, 8);
    const Ref<Object> stone = &Object::Make("Stone", &camp.Room().ThisObject());
    auto block = [&](int x, int y) { camp.At(x, y).SetTrigger(TileTrigger::Obstacle, stone); };
    auto placeOf = [&](const Ref<Item>& item) {
        camp.play.Wait(0.8);
        return item->ThisObject().Position();
    };
    auto drop = [&] { return placeOf(Drop(ItemType::Gold, 1, {4, 2})); };
    block(4, 2);
    EXPECT_EQ(drop(), (Vec2{4, 3}));
    block(4, 3);
    EXPECT_EQ(drop(), (Vec2{3, 2}));
    for (auto [x, y] : {std::pair{3, 2}, {5, 2}, {4, 1}, {3, 3}, {5, 3}, {3, 1}}) block(x, y);
    EXPECT_EQ(drop(), (Vec2{5, 1})) << "the last free corner";
    block(5, 1);
    EXPECT_EQ(drop(), (Vec2{4, 2}));
    const auto key = Drop(ItemType::SilverKey, 1, {6, 4});
    camp.play.Wait(0.8);
    camp.At(6, 4).TileType = TileType::Empty;
    EXPECT_EQ(placeOf(key), (Vec2{6, 5})) << "the floor has broken below it";
}

TEST_F(ItemTest, ARareOneShinesAgainWhenTheHeroComesBack) {
    camp.Stand(1, 8);
    auto stone = pools.SpawnItem({6, 2}, &camp.Room().RuntimeObjectRoot(), ItemType::StoneA, 1, Particles::PurpleLay);
    auto shines = [&] { return stone->lay && stone->lay->IsActive(); };
    EXPECT_FALSE(shines()) << "in the air";
    camp.play.Wait(0.6);
    EXPECT_TRUE(shines());
    pools.PushAll();
    camp.Room().ThisObject().SetActive(false);
    camp.Room().ThisObject().SetActive(true);
    camp.play.Wait(0.6);
    EXPECT_TRUE(shines());
}

TEST_F(ItemTest, ServesMonstersToo) {
    camp.Stand(1, 8);
    auto slime = pools.PopFromPool(SpawnEnemyType::Slime, {2, 2}, &camp.Room().ThisObject())->Find<Enemy>();
    slime->SetHP(1);
    auto leaves = Drop(ItemType::LifeLeaves, 1, {2, 2}), gold = Drop(ItemType::Gold, 1, {2, 2});
    camp.play.Until([&] { return !IsThere(leaves); }, 2);
    EXPECT_EQ(slime->HP(), slime->MaxHP);
    EXPECT_TRUE(IsThere(gold));
}

TEST_F(ItemTest, TokensBelongToTheSeason) {
    EventTokenManager& season = *services.EventTokens;
    EXPECT_TRUE(season.IsEventTokenSkin(PlayerType::Archer, 1));
    EXPECT_FALSE(season.IsEventTokenSkin(PlayerType::Archer, 0));
    camp.Stand(2, 2);
    const DropItems token{.item = DropItem::EventToken, .itemMinCount = 3, .itemMaxCount = 3};
    auto drop = [&] { return Loot().Drop(token, {2, 2}, &camp.Room().RuntimeObjectRoot()); };
    EXPECT_FALSE(drop()) << "no event is on";
    season.eventTokenEvent = true;
    season.eventTokenType = EventToken::ChristmasToken;
    EXPECT_TRUE(drop());
    camp.play.Wait(2);
    EXPECT_EQ(inventory.GetItemCount(InventoryItemType::ChristmasToken), 3);
}

// Nobody comes back for what else the palace's master has left.
TEST_F(ItemTest, WhoEndsTheStoryTakesAllThatLiesThere) {
    camp.Stand(2, 2);
    const int gold = profile.Gold();
    Drop(ItemType::Gold, 700, {5, 6});
    Drop(ItemType::Artifact4_Piece, 1, {2, 2});
    camp.play.Wait(1);
    EXPECT_EQ(profile.Gold(), gold + 700);
    EXPECT_EQ(services.Game->stageGetGold, 700) << "it counts for the run";
}

TEST_F(ItemTest, WhoRunsFromTheLastHallGetsNothingTwice) {
    Drop(ItemType::Artifact4_Piece, 1, {5, 6});
    Drop(ItemType::Chaosshard, 1, {5, 5});
    Item::TakeAll(camp.Room(), &Item::IsAutoMagnet);
    EXPECT_EQ(inventory.GetItemCount(InventoryItemType::Chaosshard), 1);
}

TEST_F(ItemTest, WhatIsTooDearToBeLeftBehindComesAlongWithWhoRuns) {
    Drop(ItemType::Chaosshard, 1, {2, 2});
    Drop(ItemType::Gold, 7, {2, 2});
    const int gold = profile.Gold();
    ASSERT_EQ(Script::Do("enter Crossing"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying);
    EXPECT_EQ(inventory.GetItemCount(InventoryItemType::Chaosshard), 1);
    EXPECT_EQ(profile.Gold(), gold);

    Bless(AlterType::Magnet);
    Drop(ItemType::Gold, 7, {1, 8});
    camp.play.Wait(0.1);
    ASSERT_EQ(Script::Do("enter Wheel"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying);
    EXPECT_EQ(profile.Gold(), gold + 7) << "it was on its way to him";
}

// What a hall leaves he didn't choose.
TEST_F(ItemTest, ABlessingOnTheFloorNeverTakesHisHealthForGood) {
    for (AlterType kind : AlterManager::owned.List()) AlterManager::owned.Set(kind, false);
    for (AlterType kind : {AlterType::DevilPledge, AlterType::AngelicDevotion, AlterType::Fork}) AlterManager::owned.Set(kind, true);
    auto drop = [&] { return Loot().Drop({.item = DropItem::Alter}, {2, 2}, &camp.Room().RuntimeObjectRoot()); };
    for (int i = 0; i < 30; ++i) {
        const Ref<Item> gift = drop();
        ASSERT_TRUE(gift);
        EXPECT_EQ(AlterType{gift->itemValue}, AlterType::Fork);
        pools.PushToPool(&gift->ThisObject());  // none comes twice while the first lies there
    }
    Bless(AlterType::Fork);
    EXPECT_FALSE(drop()) << "nothing else is left";
}

TEST_F(ItemTest, GoldCanExplode) {
    Bless(AlterType::GoldBomb);
    struct Case { int gold, factor; } cases[] = {{5, 1}, {6, 2}, {100, 3}, {101, 4}};
    camp.Stand(1, 8);
    for (auto& bomb : cases) {
        auto slime = pools.PopFromPool(SpawnEnemyType::Slime, {2, 2}, &camp.Room().ThisObject())->Find<Enemy>();
        slime->MaxHP = 1000;
        slime->SetHP(1000);
        slime->Frozen = true;
        auto gold = Drop(ItemType::Gold, bomb.gold, {2, 4});
        gold->GoldBombStart();
        camp.play.Wait(3.2);
        EXPECT_EQ(slime->HP(), 1000);
        camp.play.Wait(0.4);
        EXPECT_EQ(slime->HP(), 1000 - bomb.factor * hero.GetDamage()) << bomb.gold;
        EXPECT_FALSE(IsThere(gold));
        pools.PushToPool(&slime->ThisObject());
    }
}
