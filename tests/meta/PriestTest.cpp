#include <fmt/format.h>

#include "../Camp.h"
#include "characters/PlayerMapChange.h"
#include "data/ArcadeTypes.h"
#include "data/ItemTypes.h"
#include "data/NPCTypes.h"
#include "data/PlayerTypes.h"
#include "flow/AbyssManager.h"
#include "flow/ArcadeManager.h"
#include "meta/DialogManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "meta/PriestManager.h"
#include "ui/BottomMenu.h"
#include "ui/GainText.h"
#include "ui/HudPanel.h"
#include "ui/InfoPopup.h"
#include "ui/PurifyPanel.h"
#include "ui/UIManager.h"

using enum PriestBless;

static void GoTo(Camp& camp, int room) {
    camp.Hero().Beside<PlayerMapChange>()->Leave(room, 0);
    camp.play.Until([=] { return Camp::IsPlaying() && Camp::Room().mapIndex == room; }).Wait(0.5);
}

// What each hero has of it on the way into the abyss, and that it ends at home.
TEST(Priest, BlessesEachHeroAsHeLives) {
    using enum PlayerType;
    struct Case { PlayerType hero; int levels, attack, hp, shield; };
    for (auto [hero, levels, attack, hp, shield] : {Case{SwordMan, 0, 5, 2, 0}, {SwordMan, 10, 28, 13, 11}, {DarkSwordMan, 3, 11, 0, 8}, {Berserker, 3, 11, 8, 0}, {Poor, 3, 11, 5, 3}}) {
        Camp camp;
        services.Game->SwitchPlayer(hero);
        for (const char* bless : {"Attack", "HP", "Shield"}) Store::SetInt(fmt::format("Player{}BlessLevel_{}", bless, Name(hero)), levels);
        const int maxHP = camp.Hero().GetMaxHP(), before = camp.Hero().Shield();
        GoTo(camp, 2);
        EXPECT_EQ(std::tuple(services.Priest->AttackDamage, services.Priest->PlayerHP, services.Priest->PlayerShield), std::tuple(attack, hp, shield)) << Name(hero);
        EXPECT_EQ(std::tuple(camp.Hero().HP(), camp.Hero().GetMaxHP(), camp.Hero().Shield()), std::tuple(maxHP + hp, maxHP + hp, before + shield)) << Name(hero);
        EXPECT_TRUE(camp.play.State()["hero"]["damage"].get<int>() > attack);
        PointerEvents& sign = *services.Ui->Hud().blessIcon->Find<PointerEvents>();
        sign.Raise(PointerEvents::Enter, {});
        EXPECT_EQ(services.Ui->Get<InfoPopup>().text->Get(), GainText({{"BuffAttackDamageInfo", attack}, {"BuffHPInfo", hp}, {"BuffShieldInfo", shield}})) << Name(hero);
        sign.Raise(PointerEvents::Exit, {});
        GoTo(camp, 0);
        EXPECT_FALSE(services.Priest->IsBlessed());
        EXPECT_EQ(std::tuple(camp.Hero().HP(), camp.Hero().Shield()), std::tuple(maxHP, before)) << Name(hero);
    }
}

TEST(Priest, SellsLevelsForPointsUntilARunBegins) {
    Camp camp;
    PriestManager& priest = *services.Priest;
    PriestManager::Points() = 12;
    priest.LevelUp(HP);                        // 2
    priest.LevelUp(HP);                        // 4
    EXPECT_EQ(PriestManager::Points(), 6);
    EXPECT_EQ(priest.PlayerHP, 0) << "only there";
    GoTo(camp, 2);
    const int hp = camp.Hero().HP();
    camp.play.Press("Tab_AbyssBless").Wait(0.8).Press("Bless_HP").Wait(0.2);
    EXPECT_EQ(std::tuple(PriestManager::Points()(), Store::GetInt("PlayerHPBlessLevel_SwordMan"), priest.PlayerHP, camp.Hero().HP()), std::tuple(0, 3, 5, hp + 1));
    priest.LevelUp(Attack);
    EXPECT_EQ(priest.AttackDamage, 5) << "too few points";
    PriestManager::Points() = 100;
    Store::SetInt("PlayerShieldBlessLevel_SwordMan", 9);
    priest.LevelUp(Shield);
    priest.LevelUp(Shield);
    EXPECT_EQ(std::tuple(PriestManager::Points()(), PriestManager::LevelOf(Shield), priest.PlayerShield), std::tuple(80, 10, 11));
    Store::SetInt("PlayerAttackBlessLevel_SwordMan", -7);  // damaged
    priest.LevelUp(Attack);
    EXPECT_EQ(std::tuple(PriestManager::Points()(), PriestManager::LevelOf(Attack)), std::tuple(78, 1));
}

// Who has looked at it at home, and folded the menu, sets out with the whole room before him.
TEST(Priest, HisTabGoesWithoutUnfoldingTheMenu) {
    Camp camp;
    services.Abyss->AbyssEnter = 1;
    camp.play.Wait(0.2).Press("Tab_AbyssBless").Wait(1).Press("Fold").Wait(1);
    GoTo(camp, 1);
    EXPECT_TRUE(services.Ui->IsMenuFolded);
    EXPECT_EQ(services.Ui->Get<BottomMenu>().SelectedUnderPanel(), UnderPanel::Controller);
}

TEST(Priest, LiftsTheCurseOnce) {
    Camp camp;
    Store::SetInt("PlayerShieldBlessLevel_SwordMan", 3);  // else he has no shield that could be mended
    auto owned = [](InventoryItemType item) { return services.Inventory->GetItemCount(item); };
    services.Inventory->AddItem(InventoryItemType::Chaosshard, 2);
    services.Inventory->AddItem(InventoryItemType::SkinToken, 25);
    GoTo(camp, 2);
    const int shield = camp.Hero().FullShield();
    camp.Hero().SetShield(0);
    services.Dialogs->Play(NPCType::Priest);
    camp.play.Wait(0.5).Press("Priest").Wait(0.5).Press("Tokens").Wait(0.5).Press("Cancel").Wait(0.3);
    const auto answer = services.Ui->Get<PurifyPanel>().prices[1]->Parent()->Find<Image>();
    EXPECT_FALSE(services.Priest->Purify());
    EXPECT_EQ(answer->sprite.Name(), "UI_ButtonGold");
    camp.play.Press("Shard").Wait(0.1).Press("Shard").Wait(1.5);
    EXPECT_TRUE(services.Priest->Purify());
    EXPECT_EQ(camp.Hero().Shield(), shield);
    EXPECT_EQ(answer->sprite.Name(), "UI_Button") << "it can't be had twice";
    camp.play.Press("Tokens").Wait(0.5);
    EXPECT_EQ(std::pair(owned(InventoryItemType::Chaosshard), owned(InventoryItemType::SkinToken)), std::pair(1, 25));
    camp.play.Press("Confirm").Wait(0.4).Press("Leave").Wait(0.4).Press("Answer_0").Wait(0.4);
    EXPECT_TRUE(camp.play.State()["panels"].empty());
}

TEST(Priest, TakesNoShardForNothingUnlessHeChoosesSo) {
    Camp camp;
    services.Inventory->AddItem(InventoryItemType::Chaosshard, 1);
    GoTo(camp, 2);
    services.Dialogs->Play(NPCType::Priest);
    camp.play.Wait(0.5).Press("Priest").Wait(1.5).Key("Return").Wait(1.5);
    EXPECT_EQ(services.Inventory->GetItemCount(InventoryItemType::Chaosshard), 1) << "his shield is whole";
    camp.play.Press("Shard").Wait(0.5).Press("Cancel").Wait(0.5);
    EXPECT_FALSE(services.Priest->Purify());
    camp.play.Press("Shard").Wait(0.5).Press("Confirm").Wait(1.5);
    EXPECT_TRUE(services.Priest->Purify());
}

// The glass abyss has no curse: nobody pays a shard there to be rid of it.
TEST(Priest, OffersNothingInTheArcade) {
    for (ArcadeMode mode : {ArcadeMode::RageModeAbyss, ArcadeMode::Total}) {
        Camp camp;
        services.Arcade->played = mode;
        GoTo(camp, 2);
        services.Dialogs->Play(NPCType::Priest);
        EXPECT_EQ(camp.play.Wait(0.5).Shows("Priest"), mode == ArcadeMode::Total);
    }
}
