#include <fmt/format.h>

#include "Camp.h"
#include "SmallRoom.h"
#include "characters/Hits.h"
#include "combat/BuffDebuffManager.h"
#include "data/ItemTypes.h"
#include "data/LootData.h"
#include "dungeon/Tile.h"
#include "engine/Asset.h"
#include "world/Box.h"
#include "world/Item.h"
#include "world/ObjectPoolManager.h"

// Of a hundred places 60 get a box in the first stage. Of a hundred boxes one is unique, ten are of gold, thirty of silver.
TEST(Boxes, StandInARoomByTheRatesOfItsStage) {
    Camp camp;
    std::vector<std::string> rows(60, "#" + std::string(50, 'x') + "#");
    rows.front() = rows.back() = std::string(52, '#');
    rows[58] = "#E" + std::string(49, '.') + "#";
    AssetHandle file = Assets::Load(PutRoom("Store", rows));
    Map& room = *camp.Grid().InstantiateInactiveMap(*file.Template())->Find<Map>();
    camp.Grid().Initialize(room);
    camp.play.Wait(0.1);

    std::map<BoxType, int> boxes;
    int all = 0;
    for (auto& node : room.nodes)
        if (auto box = node->tile->Trigger<Box>()) ++boxes[box->boxType], ++all;
        else EXPECT_NE(node->tile->TileTrigger, TileTrigger::Box) << "an empty place blocks nobody";
    EXPECT_NEAR(all / (57 * 50.0), 0.6, 0.05);
    struct Case { BoxType type; double share; } cases[] = {
        {BoxType::Box_Unique, 0.01}, {BoxType::Box_Gold, 0.1}, {BoxType::Box_Silver, 0.3}, {BoxType::Box_Bronze, 0.59}};
    for (auto& kind : cases) EXPECT_NEAR(boxes[kind.type] / double(all), kind.share, 0.05) << Name(kind.type);
}

// It opens the abyss, and some of the arcade: only who has won gets one.
TEST(Boxes, HoldNoRoyalKeys) {
    for (auto& [name, loot] : AllRecords<LootData>())
        for (auto* table : {&loot.items, &loot.prizes}) EXPECT_EQ(std::ranges::count(*table, DropItem::RoyalKey, &DropItems::item), 0) << name;
}

TEST(Boxes, OpenOnceAndAreGone) {
    Camp camp;
    Tile& cell = camp.At(4, 2);
    auto object = services.ObjectPools->PopFromPool(BoxType::Box_Bronze, {4, 2});
    object->SetParent(&*camp.Room().ThisObject().Child("Obstacle"));
    cell.SetTrigger(TileTrigger::Box, object);
    camp.Stand(4, 1);
    auto box = object->Find<Box>();
    static const LootData prizesOnly;          // then it is a little gold
    box->loot = &prizesOnly;
    box->BoxOpen();
    box->BoxOpen();
    camp.play.Wait(0.1);
    camp.Room().ThisObject().SetActive(false);  // he leaves while it opens
    camp.play.Wait(0.1);
    camp.Room().ThisObject().SetActive(true);
    camp.play.Wait(1.2);
    EXPECT_EQ(camp.Room().itemList.size(), 1u);
    EXPECT_FALSE(object->IsActive());
    EXPECT_EQ(cell.TileTrigger, TileTrigger::Empty);
}

TEST(Obstacles, LeaveTheirLootWhereABlowBreaksThem) {
    Camp camp;
    camp.Stand(1, 8);
    const NodeRef node = camp.Grid().GetNode(4, 2);
    for (const char* kind : {"Pot", "Stone", "StoneDwarf"}) {
        SCOPED_TRACE(kind);
        services.ObjectPools->PushAll(PoolCategory::Item);
        Ref<Object> thing = &Assets::Template(std::string("Obstacles/") + kind).Copy({4, 2}, 0, &*camp.Room().ThisObject().Child("Obstacle"));
        thing->name = kind;
        thing->Find<DestroyObstacle>()->dropItemsData = {{DropItem::BronzeKey, 100, 1, 1}};
        node->tile->SetTrigger(TileTrigger::Obstacle, thing);
        camp.Room().destroyObstacleList.push_back(thing);
        camp.play.Wait(0.1);
        EXPECT_TRUE(BreakObstacle(*thing, node, Breaks::Stones));
        EXPECT_FALSE(thing);
        EXPECT_EQ(node->tile->TileTrigger, TileTrigger::Empty);
        EXPECT_EQ(std::ranges::count(camp.Room().destroyObstacleList, thing), 0);
        camp.play.Wait(0.8);
        ASSERT_EQ(camp.Room().itemList.size(), 1u);
        EXPECT_EQ(camp.Room().itemList[0]->ThisObject().Position(), (Vec2{4, 2}));
    }
}

TEST(Loot, IsDrawnByItsRates) {
    using enum DropItem;
    auto table = [](std::vector<std::pair<DropItem, float>> rates) {
        std::vector<DropItems> entries;
        for (auto& [item, rate] : rates) entries.push_back({item, rate, 1, 1});
        return entries;
    };
    struct Case { std::vector<DropItems> entries; std::vector<double> shares; const char* name; } cases[] = {
        {table({{Gold, 30}, {Heart, 70}}), {0.3, 0.7}, "all of it"},
        {table({{Gold, 40}, {Heart, 20}}), {0.4, 0.2}, "mostly nothing"},
        {table({{Gold, 60}, {Heart, 60}, {Shoes, 10}}), {0.6, 0, 0}, "what lies beyond 100 never comes"}};
    for (auto& drawn : cases) {
        std::map<const DropItems*, int> counts;
        for (int i = 0; i < 20000; ++i) ++counts[Loot::Draw(drawn.entries)];
        for (std::size_t i = 0; i < drawn.shares.size(); ++i)
            EXPECT_NEAR(counts[&drawn.entries[i]] / 20000.0, drawn.shares[i], 0.02) << drawn.name << ' ' << i;
    }
}
