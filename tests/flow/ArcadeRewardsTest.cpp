#include <fmt/format.h>

#include "Camp.h"
#include "TemporaryFolder.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/ArcadeTypes.h"
#include "data/ItemTypes.h"
#include "data/PlayerTypes.h"
#include "dungeon/Torch.h"
#include "engine/Input.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Canvas.h"
#include "flow/Arcade.h"
#include "flow/ArcadeManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "platform/Manager.h"
#include "ui/Alram.h"
#include "ui/UIManager.h"
#include "world/CampFire.h"

namespace {

// At home, with a clock that can be trusted.
class ArcadeRewards : public testing::Test {
protected:
    ArcadeRewards() {
        Platform::UseEmbedded(folder.path, "");
        DateTime::SetUtcNow(DateTime(2025, 3, 1, 12, 0));
        Store::SetInt("TutorialClear", 1);
        Store::SetText("NoticeDate", "utc-day:max");
    }
    ~ArcadeRewards() override { Platform::Close(); }

    static void Unlock(const char* what) { Store::SetInt(std::string("ArcadeUnlock_") + what, 1); }
    static bool IsOpen(Play& play, const char* panel) { return play.State()["panels"].dump().find(panel) != std::string::npos; }
    static void OpenMachine(Camp& camp) {
        camp.Room().ThisObject().FindBelow<Arcade>()->Open();
        camp.play.Wait(0.5);
    }
    static int Has(InventoryItemType item) { return services.Inventory->GetItemCount(item); }

    TemporaryFolder folder;
};

}  // namespace

TEST_F(ArcadeRewards, WhatIsLockedSaysWhy) {
    Unlock("RageModePalace");
    Store::SetText("SelectedPlayerType", "Reaper");
    Store::SetInt("PlayerUnlock_Reaper", 1);
    Camp camp;
    OpenMachine(camp);
    for (PlayerType hero : {PlayerType::Reaper, PlayerType::SwordMan}) {  // it is not for the first one
        services.Game->SwitchPlayer(hero);
        for (ArcadeMode mode : Kinds<ArcadeMode>()) {
            camp.play.Press(fmt::format("Mode_{}", Name(mode))).Wait(0.2);
            EXPECT_EQ(camp.play.Shows("Play"), hero == PlayerType::SwordMan && mode == ArcadeMode::RageModePalace) << Name(mode);
        }
    }
    camp.play.Press("Mode_RageModePalace").Wait(0.2).Press("Play").Until([] { return Camp::Room().mapIndex == 1 && Camp::IsPlaying(); });
    EXPECT_EQ(camp.play.State()["arcade"]["mode"], "RageModePalace");
}

// Of the mystic's gifts, poison would kill him within a minute there, and a halo would forgive him the one hit that he can take.
TEST_F(ArcadeRewards, BannedBlessingsStayAtHome) {
    Unlock("RageModePalace");
    Camp camp;
    for (AlterType blessing : {AlterType::Poison, AlterType::Boots, AlterType::Halo}) services.Buffs->AlterOn(blessing);
    OpenMachine(camp);
    camp.play.Press("Mode_RageModePalace").Wait(0.2).Press("Play").Until([] { return Camp::Room().mapIndex == 1 && Camp::IsPlaying(); });
    EXPECT_FALSE(services.Buffs->Has(AlterType::Poison) || services.Buffs->Has(AlterType::Halo));
    EXPECT_TRUE(services.Buffs->Has(AlterType::Boots));
}

TEST_F(ArcadeRewards, WithoutCoinsTheMachineOffersThem) {
    Unlock("EnemyWave");
    Store::SetInt("ArcadeADCount", 1);
    Store::SetText("ArcadeCoinADDate", "utc-day:2025-03-01");
    Camp camp;
    Play& play = camp.play;
    services.Inventory->SetItem(InventoryItemType::SkinToken, 19);
    play.Until([&] { return Has(InventoryItemType::ArcadeCoin) == 5; });
    services.Inventory->SetItem(InventoryItemType::ArcadeCoin, 0);
    GameManager::arcadeCoinTime = DateTime::UtcNow() + 4.9 * 3600;
    OpenMachine(camp);
    auto coins = [&](const char* button) { return play.Press(button).Wait(0.4), Has(InventoryItemType::ArcadeCoin); };
    EXPECT_EQ(coins("Play"), 0);
    EXPECT_EQ(coins("Gift"), 1);
    play.Press("Take").Wait(0.4);  // and thanks
    EXPECT_EQ(coins("Buy"), 2);
    EXPECT_EQ(coins("Buy"), 2) << "nine tokens";
    EXPECT_EQ(Has(InventoryItemType::SkinToken), 9);
    play.Key("Escape").Wait(0.4);
    EXPECT_EQ(coins("Gift"), 2) << "the day's last one is gone";
    EXPECT_FALSE(IsOpen(play, "ArcadeCoinPanel"));

    services.Progression->tutorial = 5;
    DateTime::SetUtcNow(DateTime::UtcNow() + 12.1 * 3600);
    services.ServerTime->RequestTrustedServerTime();
    play.Wait(1.5);
    EXPECT_EQ(ArcadeManager::ArcadeADCount, 5) << "the next day";
    EXPECT_EQ(Has(InventoryItemType::ArcadeCoin), 5);
}

TEST_F(ArcadeRewards, WhoGetsNoCoinReadsWhy) {
    Unlock("EnemyWave");
    for (const char* why : {"0:01:", "internet"}) {
        SCOPED_TRACE(why);
        Platform::isOnline = *why == '0';
        Camp camp;
        camp.play.Wait(1.5);
        EXPECT_EQ(services.ServerTime->IsServerTimeTrusted(), Platform::isOnline);
        services.Inventory->SetItem(InventoryItemType::SkinToken, 19);
        services.Inventory->SetItem(InventoryItemType::ArcadeCoin, 0);
        GameManager::arcadeCoinTime = DateTime::UtcNow() + (4 * 3600 + 100);
        OpenMachine(camp);
        camp.play.Press("Play").Wait(0.4).Press(Platform::isOnline ? "Gift" : "Buy").Wait(0.4);
        EXPECT_NE(services.Alert->text->Get().find(why), std::string::npos) << services.Alert->text->Get();
        EXPECT_TRUE(camp.play.Shows("Confirm"));
        EXPECT_EQ(Has(InventoryItemType::SkinToken), 19);
    }
}

// Two fingers in one frame: the first one counts.
TEST_F(ArcadeRewards, AWindowThatClosesTakesNoOtherFinger) {
    Unlock("EnemyWave");
    for (const auto& [first, second] : {std::pair{"Play", "Looks"}, {"Looks", "Play"}, {"Play", "Leave"}, {"Play", "Play"}}) {
        SCOPED_TRACE(std::string(first) + " " + second);
        Camp camp;
        camp.play.Until([&] { return Has(InventoryItemType::ArcadeCoin) == 5; });
        OpenMachine(camp);
        const auto buttons = Interface::Buttons();
        auto at = [&](std::string_view name) { return std::ranges::find(buttons, name, [](auto& button) { return std::string_view(button.name); })->screen; };
        for (auto phase : {Input::Phase::Began, Input::Phase::Ended}) {
            Input::Finger(0, phase, at(first)), Input::Finger(1, phase, at(second));
            camp.play.Wait(0);
        }
        camp.play.Wait(1).Until(&Camp::IsPlaying);
        const bool plays = services.Arcade->PlaysArcade();
        EXPECT_EQ(plays, first == std::string_view("Play"));
        EXPECT_EQ(IsOpen(camp.play, "CampLookPanel"), !plays);
        EXPECT_EQ(Has(InventoryItemType::ArcadeCoin), plays ? 4 : 5);
        Store::SetText("ArcadeCoinTime", "");
    }
}

TEST_F(ArcadeRewards, WhoComesBackFromTheLooksPlaysWhatHeHadChosen) {
    Unlock("EnemyWave");
    Unlock("RageModePalace");
    Camp camp;
    camp.play.Until([&] { return Has(InventoryItemType::ArcadeCoin) == 5; });
    OpenMachine(camp);
    camp.play.Press("Mode_RageModePalace").Press("Looks").Wait(0.5).Press("Leave").Wait(0.5);
    camp.play.Press("Play").Until([] { return Camp::Room().mapIndex == 1 && Camp::IsPlaying(); });
    EXPECT_EQ(camp.play.State()["arcade"]["mode"], "RageModePalace");
}

// Each clear gives its look and its tokens, once, and the camp tells of both.
TEST_F(ArcadeRewards, WinsAreToldAtHomeAndGivenOnce) {
    Unlock("RageModePalace");
    for (int visit = 0; visit < 3; ++visit) {
        Camp camp;
        Play& play = camp.play;
        play.Wait(1.5);
        EXPECT_EQ(IsOpen(play, "GainPopup"), visit == 1);
        EXPECT_EQ(Has(InventoryItemType::SkinToken), visit == 0 ? 0 : 30);
        EXPECT_FALSE(ArcadeManager::newProduct);
        if (visit > 0) continue;
        services.Arcade->played = ArcadeMode::RageModeAbyss;
        services.Transitions->ArcadeClear();
        play.Wait(0);
        EXPECT_TRUE(ArcadeManager::newProduct);
    }
}

// A swipe would close them unread.
TEST_F(ArcadeRewards, NewsWaitUntilHeStandsStill) {
    Unlock("RageModePalace");
    ArcadeManager::newMode = true;
    Camp camp;
    for (int step = 0; step < 8; ++step) {
        EXPECT_FALSE(IsOpen(camp.play, "GainPopup"));
        camp.play.Key(step % 2 ? "Down" : "Up").Wait(0.4);
    }
    camp.play.Wait(1);
    EXPECT_TRUE(IsOpen(camp.play, "GainPopup"));
}

TEST_F(ArcadeRewards, RoyalKeysOpenWhatTheDungeonMasterHadShut) {
    Store::SetText("Inventory", "RoyalKey_1");
    Camp camp;
    camp.play.Wait(1.5);
    for (ArcadeMode mode : Kinds<ArcadeMode>()) EXPECT_EQ(ArcadeManager::arcadeUnlock[mode], std::ranges::count(ArcadeManager::ofDungeonMaster, mode));
    EXPECT_FALSE(IsOpen(camp.play, "GainPopup")) << "nobody tells him";
}

TEST_F(ArcadeRewards, TheCampWearsWhatHeTouches) {
    Store::SetInt("ArcadeClear_RageModeAbyss", 1);
    Store::SetInt("ArcadeWaveBossClear_MightyGorgon", 1);
    Store::SetInt("TorchSkinIndex", 3);
    Camp camp;
    Play& play = camp.play;
    const Map& room = camp.Room();
    auto floor = [&] { return room.tileMap->Tile(2, 2).Name(); };
    auto torch = [&] { return std::ranges::find_if(room.TorchList[0]->torchSkins, [](auto& skin) { return skin->ActiveSelf(); }) - room.TorchList[0]->torchSkins.begin(); };
    auto fire = [&] { return room.CampFireList[0]->animator->Beside<SpriteRenderer>()->sprite.Name(); };
    EXPECT_EQ(torch(), 0) << "it was never won";
    OpenMachine(camp);
    play.Press("Looks").Wait(0.5).Press("Floor_2").Press("Torch_1").Press("CampFire_2").Press("CampFire_1").Wait(0.1);
    EXPECT_TRUE(floor().starts_with("CampSkin2_")) << floor();
    EXPECT_EQ(torch(), 1);
    EXPECT_EQ(fire(), "CampFire_Skin2") << "the other one is still locked";
    EXPECT_EQ(Store::GetInt("CampfireSkinIndex"), 2);
    play.Press("Leave").Wait(0.5);
    EXPECT_TRUE(IsOpen(play, "ArcadePanel"));
}
