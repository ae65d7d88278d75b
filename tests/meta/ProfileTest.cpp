#include <gtest/gtest.h>

#include "SleepingManagers.h"
#include "data/InterfaceTypes.h"
#include "data/ItemTypes.h"
#include "data/PetTypes.h"
#include "data/PlayerTypes.h"
#include "dungeon/Map.h"
#include "engine/Error.h"
#include "engine/Store.h"
#include "flow/GameManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"

namespace {

template <class T>
T& Make() { return Object::Make("manager").Add<T>(); }

TEST(Profile, LoadsWhatWasStoredAndMendsWhatIsDamaged) {
    SleepingManagers others;
    using enum PlayerType;
    Store::SetInt("PlayerUnlock_Archer", 1);
    Store::SetText("PlayerMedal_SwordMan", "Hardcore:1/Royal:x/Foo/:3");
    Store::SetInt("PlayerAbyssExperience_SwordMan", 750);  // the older form
    Store::SetInt("PlayerSkin_Shaman", 7);
    Store::SetInt("PlayerPlusLevel_Monk", -1);
    Store::SetInt("DungeonMasterType", 9);
    Store::SetBool("AutoSave", true);
    Store::SetInt("SelectedLanguage", 99);
    Store::SetInt("ControllerSize", 9);
    for (auto& [key, value] : {std::pair{"PetUnlock_Chiken", 1}, {"PetEscape", 1}, {"TutorialPet", -5}}) Store::SetInt(key, value);
    Infomation& profile = Make<Infomation>();

    EXPECT_EQ(profile.Gold(), 2500);
    EXPECT_EQ(Store::GetInt("FirstCampGoldSummonState"), 1);
    EXPECT_EQ(profile.playerUnlock[Archer], 1);
    EXPECT_EQ(profile.playerUnlock[Queen], 2);
    EXPECT_FALSE(profile.HasMedal(SwordMan, MedalType::Royal));
    profile.MedalUnlock(SwordMan, MedalType::Royal);
    for (MedalType medal : {MedalType::Royal, MedalType::Hardcore}) EXPECT_TRUE(profile.HasMedal(SwordMan, medal)) << Name(medal);
    EXPECT_EQ(profile.playerAbyssExperience[SwordMan], 750);
    EXPECT_FALSE(Store::Has("PlayerAbyssExperience_SwordMan"));
    EXPECT_EQ(profile.playerSkin[Shaman], 0);
    EXPECT_TRUE(profile.OwnsSkin(Shaman, 1));
    EXPECT_EQ(profile.playerPlusLevel[Monk], 0);
    EXPECT_EQ(Store::GetInt("DungeonMasterType", -1), 0);
    EXPECT_FALSE(Store::GetBool("AutoSave", true));
    EXPECT_EQ(profile.SelectedLanguage(), LanguageCode::USA);
    EXPECT_EQ(profile.ControllerSize(), 1);
    EXPECT_EQ(profile.petUnlock[PetType::Chiken], 1);

    profile.AbyssLevelInit(SwordMan);
    EXPECT_EQ(profile.playerAbyssLevel[SwordMan], 2);
    EXPECT_EQ(profile.playerAbyssPoint[SwordMan], 2);
    Store::SetInt("Gold", 0);
    profile.InfomationInit();
    EXPECT_EQ(profile.Gold(), 0) << "a poor player is not a new one";
    profile.ThisObject().Destroy();
}

TEST(Profile, GoldChangesOnceAndNeverOverflows) {
    Infomation& profile = Make<Infomation>();
    profile.Gold(std::numeric_limits<int>::max());
    profile.AddGold(1);
    EXPECT_EQ(profile.Gold(), std::numeric_limits<int>::max());
    profile.Gold(3);
    profile.AddGold(-5);
    EXPECT_EQ(profile.Gold(), 0);

    Infomation::GoldChangeRequest grant{.expectedGold = 0, .targetGold = 100, .receiptKey = "Grant", .receiptValue = "a1"};
    EXPECT_TRUE(profile.TrySetGoldDurably(grant));
    profile.Gold(40);
    EXPECT_TRUE(profile.TrySetGoldDurably(grant)) << "it was granted before";
    EXPECT_EQ(profile.Gold(), 40);
    grant.receiptValue = "a2";
    EXPECT_FALSE(profile.TrySetGoldDurably(grant)) << "the gold is not what it was";
    profile.ThisObject().Destroy();
}

TEST(Profile, PlusLevelsStopWhereMaterialsAreNeeded) {
    Infomation& profile = Make<Infomation>();
    struct Case { int level, experience, gain, levelAfter, experienceAfter; };
    for (auto [level, experience, gain, levelAfter, experienceAfter] :
         {Case{0, 15000, 8000, 0, 20000}, {1, 27000, 1000, 2, 0}, {1, 27000, 2000, 2, 1000}, {5, 0, 10, 5, 10}}) {
        profile.playerLevel[PlayerType::Monk] = Infomation::maxLevel;
        profile.playerPlusLevel[PlayerType::Monk] = level;
        profile.playerPlusExperience[PlayerType::Monk] = experience;
        profile.AddPlusExperience(PlayerType::Monk, gain);
        EXPECT_EQ(profile.playerPlusLevel[PlayerType::Monk], levelAfter) << level;
        EXPECT_EQ(profile.playerPlusExperience[PlayerType::Monk], experienceAfter) << level;
    }
    profile.ThisObject().Destroy();
}

TEST(Inventory, ReadsItsTextAndKeepsItInStep) {
    SleepingManagers others;
    using enum InventoryItemType;
    struct Case { const char* stored; const char* after; };
    for (auto [stored, after] : {Case{nullptr, "SilverKey_10;Hourglass_3"}, {"", ""},
                                 {"Hourglass_2;BronzeKey_1;Hourglass_5;Total_3;Foo_1;GoldKey_0;SilverKey_x", "BronzeKey_1;Hourglass_7"},
                                 {"GoldKey_2000000000;GoldKey_2000000000", "GoldKey_2147483647"}}) {
        stored ? Store::SetText("Inventory", stored) : Store::Delete("Inventory");
        InventoryManager& inventory = Make<InventoryManager>();
        EXPECT_EQ(Store::GetText("Inventory"), after);
        inventory.ThisObject().Destroy();
    }

    Store::SetText("Inventory", "Hourglass_3");
    InventoryManager& inventory = Make<InventoryManager>();
    inventory.AddItem(SilverKey, 2);
    EXPECT_EQ(inventory.Key().at(1), 2);
    inventory.AddItem(Hourglass, -10);
    EXPECT_EQ(Store::GetText("Inventory"), "SilverKey_2");
    EXPECT_TRUE(inventory.TrySetItemDurably(Hourglass, 5, "Reward", "r1"));
    inventory.SetItem(Hourglass, 1);
    EXPECT_TRUE(inventory.TrySetItemDurably(Hourglass, 5, "Reward", "r1"));
    EXPECT_EQ(inventory.Hourglass(), 1);

    EXPECT_FALSE(inventory.TrySetActiveCheckpointItemCount(Hourglass, 9, 10));
    EXPECT_TRUE(inventory.TrySetActiveCheckpointItemCount(Hourglass, 3, 4));
    inventory.RestoreRun();
    EXPECT_EQ(Store::GetText("Inventory"), "Hourglass_4");
    inventory.ThisObject().Destroy();
}

// Or a reward without its receipt would be stored after all, or come back with a revival, and be given a second time.
TEST(Profile, WhatIsTakenBackDoesNotReturnWithTheNextChange) {
    using enum InventoryItemType;
    SleepingManagers others;
    services.Game->checkPointMap = &Object::Make("Room").Add<Map>();
    Store::SetText("Inventory", "Hourglass_1");
    Infomation& profile = Make<Infomation>();
    InventoryManager& inventory = Make<InventoryManager>();
    profile.Gold(100);
    profile.KeepRun();
    inventory.KeepRun();
    auto reward = [&] {
        Store::Transaction whole;
        profile.AddGold(50, true);
        inventory.AddItem(Hourglass, 2);
        inventory.AddToActiveCheckpointItemCount(Hourglass, 2);
        throw Error("the receipt could not be written");
    };
    EXPECT_THROW(reward(), Error);
    profile.AddGold(1);
    inventory.AddItem(SilverKey, 1);
    EXPECT_EQ(Store::GetInt("Gold"), 101);
    EXPECT_EQ(Store::GetText("Inventory"), "Hourglass_1;SilverKey_1");
    profile.RestoreRun();
    inventory.RestoreRun();
    EXPECT_EQ(profile.Gold(), 100);
    EXPECT_EQ(Store::GetText("Inventory"), "Hourglass_1");
    profile.ThisObject().Destroy();
    inventory.ThisObject().Destroy();
}

}  // namespace
