#include "../Camp.h"
#include "../TemporaryFolder.h"
#include "data/ItemTypes.h"
#include "data/NPCTypes.h"
#include "engine/platform/Platform.h"
#include "meta/DialogManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "meta/TreasureManager.h"
#include "ui/ShopPanel.h"
#include "ui/UIManager.h"

using enum InventoryItemType;

static int Owned(InventoryItemType item) { return services.Inventory->GetItemCount(item); }

TEST(Shop, GivesOnceAndSellsAsOftenAsHeCanPay) {
    TemporaryFolder folder;
    Platform::UseEmbedded(folder.path, "");    // it knows the time
    Camp camp;
    services.Progression->npcEscape[NPCType::DungeonMaster] = 1;
    services.Progression->Gold(100);
    const int hourglasses = Owned(Hourglass), gifts = TreasureManager::ChestExperience();
    camp.play.Wait(0.2).Press("Shop").Wait(0.5);
    EXPECT_EQ(camp.play.State()["talk"]["npc"], "DungeonMaster");
    for (int i = 0; i < 2; ++i) {
        camp.play.Press("Good_0").Wait(0.1);
        if (camp.play.Shows("Buy")) camp.play.Press("Buy").Wait(0.5).Touch(270, 300).Wait(0.5);
    }
    EXPECT_EQ(std::pair(services.Progression->Gold(), TreasureManager::ChestExperience()), std::pair(600, gifts + 1)) << "it comes again later";
    camp.play.Press("Good_3").Wait(0.1).Press("Good_0").Wait(0.1);
    EXPECT_EQ(services.Ui->Get<ShopPanel>().buy->ThisObject().Child("Label")->Find<Text>()->key, "TakeGift") << "nor is it sold meanwhile";
    camp.play.Press("Good_3").Wait(0.1).Press("Buy").Wait(0.5);
    EXPECT_FALSE(camp.play.Shows("Buy")) << "a touch on what he got buys nothing";
    camp.play.Touch(270, 300).Wait(0.5);
    EXPECT_EQ(std::pair(services.Progression->Gold(), Owned(Hourglass)), std::pair(0, hourglasses + 3));
    EXPECT_EQ(services.Ui->Get<ShopPanel>().buy->Beside<Image>()->sprite.Name(), "UI_Button") << "golden is only what he can pay";
    camp.play.Press("Buy").Wait(0.5);
    EXPECT_FALSE(camp.play.Shows("Shop")) << "it has no gold for him just now";
    camp.play.Press("Confirm").Wait(0.3).Press("Leave").Wait(0.5);
    EXPECT_EQ(Owned(Hourglass), hourglasses + 3);
    EXPECT_TRUE(camp.play.State()["panels"].empty() && !camp.play.State().contains("talk"));
    Platform::Close();
}

// Who returns to his last fire has neither his gold nor what he bought for it back.
TEST(Shop, WhatWasBoughtOnTheWayIsBoughtForGood) {
    Camp camp;
    services.Game->checkPointMap = services.Grid->curMap;
    services.Progression->Gold(1300);
    services.Progression->KeepRun();
    services.Inventory->KeepRun();
    const int hourglasses = Owned(Hourglass);
    services.Ui->Get<ShopPanel>().OpenSection(ShopSection::Hourglass);
    camp.play.Wait(0.5).Press("Good_3").Wait(0.1).PressTwice("Buy").Wait(0.2);
    EXPECT_EQ(services.Progression->CheckPointGold, 700) << "a second touch in haste costs nothing";
    EXPECT_EQ(services.Inventory->GetActiveCheckpointItemCount(Hourglass), hourglasses + 3);
}

TEST(Shop, StandsOpenOnlyInTheCampAndOnceItsOwnerIsFree) {
    Camp camp;
    auto isShown = [&] { return camp.play.Wait(0.2).Shows("Shop"); };
    services.Progression->npcEscape[NPCType::DungeonMaster] = 0;
    EXPECT_FALSE(isShown());
    ShopPanel& shop = services.Ui->Get<ShopPanel>();
    shop.OpenSection(ShopSection::Gold);
    EXPECT_FALSE(shop.above->ThisObject().IsActive()) << "its owner still sits in a cage";
    camp.play.Wait(0.5).Press("Leave").Wait(0.3);
    services.Progression->npcEscape[NPCType::DungeonMaster] = 1;
    EXPECT_TRUE(isShown());
    services.Dialogs->Play(NPCType::Shaman);
    EXPECT_FALSE(isShown());
    camp.play.Wait(0.3).Press("Leave").Wait(0.3);
    EXPECT_TRUE(isShown());
}
