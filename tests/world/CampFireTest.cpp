#include "../Camp.h"
#include "combat/BuffDebuffManager.h"
#include "data/AlterTypes.h"
#include "data/ArcadeTypes.h"
#include "data/ItemTypes.h"
#include "data/PlayerTypes.h"
#include "data/StringManager.h"
#include "flow/ArcadeManager.h"
#include "meta/Buy.h"
#include "meta/Infomation.h"
#include "ui/CandlePanel.h"
#include "ui/InfoPopup.h"
#include "ui/UIManager.h"
#include "world/Item.h"
#include "world/ObjectPoolManager.h"
#include "world/Pet.h"

// What a card does for each hero, and that he has it when he gets up there.
TEST(CampFire, WarmsEachHeroAsHeLives) {
    using enum PlayerType;
    struct Case { PlayerType hero; CandleCard card; int hp, shield; std::size_t blessings; bool isPledged = false; };
    for (auto& [type, card, hp, shield, blessings, isPledged] : {
             Case{SwordMan, CandleCard::HP, 2, 0, 0}, {SwordMan, CandleCard::Alter, 0, 0, 1}, {SwordMan, CandleCard::Both, 2, 0, 1}, {DarkSwordMan, CandleCard::HP, 0, 2, 0},
             {Berserker, CandleCard::HP, 2, 0, 0}, {Poor, CandleCard::Alter, 2, 0, 0}, {Poor, CandleCard::Both, 4, 0, 0}, {SwordMan, CandleCard::HP, 0, 0, 0, true}}) {
        Camp camp;
        services.Game->SwitchPlayer(type);
        Player& hero = camp.Hero();
        if (isPledged) services.Buffs->AlterOn(AlterType::DevilPledge);
        else if (!hero.FightsOnShield()) hero.SetHP(hero.GetMaxHP() - 5);
        const int hpBefore = hero.HP(), shieldBefore = hero.Shield();
        const std::size_t held = services.Buffs->run.slots.size();
        services.Ui->Get<CandlePanel>().Open();
        camp.play.Wait(1).Press("Card_" + std::string(Name(card))).Press("Take");
        const auto now = [&] { return std::tuple(hero.HP() - hpBefore, hero.Shield() - shieldBefore, services.Buffs->run.slots.size() - held); };
        if (blessings == 0) EXPECT_EQ(now(), std::tuple(hp, shield, blessings)) << Name(type) << " " << Name(card);  // else it may be one for his health
        EXPECT_EQ(std::get<2>(now()), blessings) << Name(type) << " " << Name(card);
        EXPECT_EQ(IsShown(&services.Ui->Get<InfoPopup>().ThisObject()), blessings > 0) << "he reads which one it was";
        const auto given = now();
        hero.SetHP(1);
        services.Buffs->run.slots.clear();
        services.Game->RestoreRun();
        EXPECT_EQ(now(), given) << Name(type) << " " << Name(card);
    }
}

// Or it would grow without end, by going the same way again and again.
TEST(CampFire, TakesBackWhatHisPetEarnedSince) {
    Camp camp;
    services.Game->SwitchPet(PetType::Parrot);
    const Pet& pet = *services.Game->CurPet();
    const auto earn = [] { for (int kills = 0; kills < 20; ++kills) services.Game->CurPet()->DestoryEnemy(); };
    earn();
    services.Game->KeepRun();
    const int kept = pet.AttackPlus;
    for (int i = 0; i < 2; ++i) {
        earn();
        EXPECT_GT(pet.AttackPlus, kept);
        services.Game->RestoreRun();
        EXPECT_EQ(pet.AttackPlus, kept);
    }
}

// Else he could spend it again with each return. His purse pays first.
TEST(CampFire, GoldThatLiesThereIsSpentOnce) {
    Camp camp;
    const auto kept = [] {
        int lying = 0;
        for (auto& item : services.Grid->curMap->itemList) lying += item->itemType == ItemType::Gold ? item->itemValue : 0;
        return std::pair(services.Progression->Gold(), lying);
    };
    services.Progression->Gold(700);
    for (int x : {5, 6}) services.ObjectPools->SpawnItem({static_cast<float>(x), 2}, &camp.Room().RuntimeObjectRoot(), ItemType::Gold, 500);
    services.Game->KeepRun();
    for (const auto& [price, left] : {std::pair(600, std::pair(100, 1000)), {600, {0, 500}}, {500, {0, 0}}}) {
        services.Progression->AddGold(kept().second);  // he takes it
        ASSERT_TRUE(BuyForGood({.gold = price}, [] {}));
        for (int i = 0; i < 2; ++i) {
            services.Game->RestoreRun();
            EXPECT_EQ(kept(), left);
        }
    }
}

TEST(CampFire, PromisesNoHealthToWhoIsWhole) {
    Camp camp;
    CandlePanel& panel = services.Ui->Get<CandlePanel>();
    panel.Open();
    auto promises = [&](CandleCard card, const char* text) {
        panel.Look(card);
        return std::ranges::any_of(panel.reading->AllBelow<Text>(), [&](auto& shown) { return shown->Get().find(services.Strings->GetString(text, 2)) != std::string::npos; });
    };
    EXPECT_TRUE(promises(CandleCard::HP, "NoGain"));
    EXPECT_TRUE(promises(CandleCard::Both, "CandleBlesses") && !promises(CandleCard::Both, "NoGain"));
    camp.Hero().SetHP(1);
    EXPECT_TRUE(promises(CandleCard::HP, "BuffHealInfo") && promises(CandleCard::Both, "BuffHealInfo"));
}

TEST(CampFire, PromisesAWayBackOnlyWhereThereIsOne) {
    Camp camp;
    CandlePanel& panel = services.Ui->Get<CandlePanel>();
    for (ArcadeMode mode : {ArcadeMode::Total, ArcadeMode::RandomAlterPalace}) {
        services.Arcade->played = mode;
        panel.Open();
        EXPECT_EQ(panel.promise->IsActiveAndEnabled(), mode == ArcadeMode::Total);
        panel.Close();
        camp.play.Wait(1);
    }
}
