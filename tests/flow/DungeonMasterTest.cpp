#include <fmt/format.h>

#include "Camp.h"
#include "SleepingManagers.h"
#include "data/ItemTypes.h"
#include "engine/draw/WorldText.h"
#include "flow/DungeonMasterManager.h"
#include "meta/AchieveManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"

TEST(DungeonMaster, EachLevelIsHarderAndRicher) {
    SleepingManagers others;
    DungeonMasterManager master;
    struct Case { int level; float hp; int attack; float shield, gold; int stones; float special; };
    for (auto& [level, hp, attack, shield, gold, stones, special] : {
             Case{1, 1, 0, 0, 1, 0, 0}, {2, 1, 0, 0, 1.02f, 0, 0}, {3, 1, 0, 1, 1.04f, 0, 0}, {5, 1.3f, 0, 1, 1.08f, 0, 1}, {10, 1.6f, 0, 2, 1.18f, 5, 2},
             {20, 2.2f, 1, 4, 1.38f, 10, 4}, {40, 3.4f, 2, 8, 1.78f, 20, 8}, {49, 3.7f, 2, 10, 1.96f, 20, 9}, {50, 4, 3, 10, 2, 30, 10}}) {
        master.DungeonLevel(level);
        EXPECT_FLOAT_EQ(master.EnemyHPRate(), hp) << level;
        EXPECT_EQ(master.EnemyAttackDamage(), attack) << level;
        EXPECT_EQ(master.EnemyShieldRate(), shield) << level;
        EXPECT_FLOAT_EQ(master.GoldRate(), gold) << level;
        EXPECT_EQ(master.StoneMax(), stones) << level;
        EXPECT_EQ(master.SpecialRoomRate(), special) << level;
    }
}

TEST(DungeonMaster, TakesEssencesAndGoldForTheNextLevel) {
    using enum InventoryItemType;
    Camp camp;
    DungeonMasterManager& master = *services.DungeonMaster;
    InventoryManager& inventory = *services.Inventory;
    Infomation& profile = *services.Progression;
    auto offered = [&] {
        std::string text;
        for (auto& need : master.Needs()) text += fmt::format("{}:{}/{} ", Int(need.essence) + 1, need.offered, need.count);
        return text;
    };
    auto level = [&] { return camp.play.State()["dungeonLevel"].get<int>(); };
    EXPECT_EQ(level(), 1);
    EXPECT_EQ(offered(), "1:0/5 2:0/3 3:0/1 ");
    inventory.SetItem(MonsterEssence1, 3);
    master.UseEssence(0);
    master.UseEssence(1);
    EXPECT_EQ(offered(), "1:3/5 2:0/3 3:0/1 ") << "all that is there";
    EXPECT_EQ(inventory.GetItemCount(MonsterEssence1), 0);
    profile.Gold(600);
    master.DungeonLevelUp();
    EXPECT_EQ(level(), 1) << "not before all is offered";
    for (auto item : {MonsterEssence1, MonsterEssence2, MonsterEssence3}) inventory.SetItem(item, 10);
    for (int i : {0, 1, 2, 2}) master.UseEssence(i);
    EXPECT_EQ(inventory.GetItemCount(MonsterEssence1) + inventory.GetItemCount(MonsterEssence3), 8 + 9) << "no more than is missing";
    profile.Gold(499);
    master.DungeonLevelUp();
    EXPECT_EQ(level(), 1) << "too dear";
    profile.Gold(600);
    master.DungeonLevelUp();
    EXPECT_EQ(level(), 2);
    EXPECT_EQ(profile.Gold(), 100);
    EXPECT_EQ(offered(), "1:0/5 2:0/3 3:0/1 ");
    EXPECT_EQ(camp.Room().ThisObject().Child("Trap/Level")->FindBelow<WorldText>()->text, "02");

    master.UseEssence(0);
    master.DungeonLevelChange(1);
    EXPECT_EQ(inventory.GetItemCount(MonsterEssence1), 8) << "given back";
    EXPECT_EQ(level(), 1);
    master.DungeonLevelChange(master.HighestLevel());
    EXPECT_EQ(level(), 2) << "as high as ever";
    for (int wrong : {0, 51, 2}) master.DungeonLevelChange(wrong);
    EXPECT_EQ(level(), 2);
    master.DungeonLevelChange(10);
    EXPECT_EQ(master.Needs().size(), 3u);
    EXPECT_EQ(master.HighestLevel(), 10);
    const std::string drawn = Store::GetText("NeedEssences");
    EXPECT_EQ(std::ranges::count(drawn, '_'), 2) << drawn;
}

// Damaged values don't reach past the tables.
TEST(DungeonMaster, ReadsWhatWasStored) {
    for (auto& [stored, needs, level, kept] : {std::tuple{-3, "", 1, ""}, {99, "", 50, ""}, {12, "MonsterEssence6_Fork_MonsterEssence6_MonsterEssence1", 12, "MonsterEssence6_MonsterEssence1_"}}) {
        Store::SetInt("DungeonLevel", stored);
        Store::SetText("NeedEssences", needs);
        Camp camp;
        EXPECT_EQ(camp.play.State()["dungeonLevel"], level);
        EXPECT_EQ(services.DungeonMaster->Needs().size(), 3u) << stored;
        if (level >= 10) EXPECT_TRUE(Store::GetText("NeedEssences").starts_with(kept)) << Store::GetText("NeedEssences");
        services.DungeonMaster->DungeonLevelUp();
        EXPECT_EQ(services.DungeonMaster->DungeonLevel(), level);
    }
}
