#include "meta/Buy.h"

#include <gtest/gtest.h>

#include "SleepingManagers.h"
#include "TemporaryFolder.h"
#include "data/ItemTypes.h"
#include "data/PetTypes.h"
#include "engine/Asset.h"
#include "engine/Store.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "ui/NotePopup.h"
#include "ui/UIManager.h"

using enum InventoryItemType;

TEST(Buy, TakesThePriceAndGivesOrNeither) {
    TemporaryFolder folder;
    Store::Open(folder.path);
    const SleepingManagers others;
    auto& profile = Object::Make("Profile").Add<Infomation>();
    auto& inventory = Object::Make("Inventory").Add<InventoryManager>();
    Assets::Template("Panels/UIManager").Copy();
    profile.Gold(100);
    inventory.SetItem(SilverKey, 12);
    inventory.SetItem(Artifact1, 4);
    auto owned = [&] {
        return std::tuple(profile.Gold(), inventory.GetItemCount(SilverKey), inventory.GetItemCount(Artifact1), inventory.GetItemCount(GoldKey), Infomation::petUnlock[PetType{0}]());
    };
    auto give = [&] {
        inventory.AddItem(GoldKey, 1);
        Infomation::petUnlock[PetType{0}] = 1;
    };
    const Price price{.gold = 40, .items = {{SilverKey, 5}, {Artifact1, 1}}};

    const auto before = owned();
    EXPECT_THROW(Buy(price, [&] { give(), throw std::runtime_error("the shelf fell over"); }), std::runtime_error);
    EXPECT_EQ(owned(), before);

    for (int i = 0; i < 2; ++i) EXPECT_TRUE(Buy(price, give));
    EXPECT_EQ(owned(), std::tuple(20, 2, 2, 2, 1));
    NotePopup& note = services.Ui->Get<NotePopup>();
    EXPECT_FALSE(IsShown(&note.ThisObject()));
    EXPECT_FALSE(Buy(price, give));
    EXPECT_EQ(note.title->key, "Item_Gold_Name");
    profile.Gold(40);
    EXPECT_FALSE(Buy(price, give));
    EXPECT_EQ(note.title->key, "Item_SilverKey_Name");
    EXPECT_EQ(owned(), std::tuple(40, 2, 2, 2, 1));

    Store::Close();  // as the next start finds it
    Store::Open(folder.path);
    EXPECT_EQ(Store::GetInt("Gold"), 40);
    EXPECT_EQ(Store::GetText("Inventory"), "SilverKey_2;Hourglass_3;Artifact1_2;GoldKey_2");
    Store::Close();
}
