#include <gtest/gtest.h>

#include <set>

#include "Camp.h"
#include "combat/BlessingRows.h"
#include "data/ItemTypes.h"
#include "data/PlayerData.h"
#include "data/PlayerProgressData.h"
#include "engine/Records.h"
#include "meta/ArtifactManager.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "meta/PlayerSelect.h"
#include "ui/HeroInfoPanel.h"
#include "ui/PlusLevelPanel.h"
#include "ui/UIManager.h"
#include "world/EventTokenManager.h"

namespace {

struct HeroPages : testing::Test {
    void SetUp() override { Store::SetInt("Gold", 60'000); }
    void Enter() {
        camp.reset();
        camp.emplace();
        Camp::Stand(4, 4);
        camp->play.Key("Up").Until([this] { return camp->play.Shows("Summon"); }).Wait(0.5);
    }
    Play& Press(const std::string& button) { return camp->play.Press(button).Wait(0.5); }
    nlohmann::json Hero(const std::string& name) const { return camp->play.State()["roster"]["heroes"][name]; }
    std::optional<Camp> camp;
};

TEST_F(HeroPages, ACostumeIsBoughtWornAndKept) {
    Store::SetText("Inventory", "SkinToken_15");
    Enter();
    Press("Hero_Monk"), Press("Costume"), Press("Skin_1"), Press("Buy"), Press("Welcome");
    EXPECT_EQ(Hero("Monk")["skin"], 1);
    Press("Leave"), Press("Hero_Archer"), Press("Costume"), Press("Skin_1"), Press("Buy");
    EXPECT_EQ(Hero("Archer")["skin"], 0) << "5 tokens are too few";
    EXPECT_EQ(services.Inventory->SkinToken(), 5);
    Press("Leave"), Press("Leave"), Press("Hero_Monk"), Press("Choose");
    EXPECT_EQ(Camp::Hero().thisRenderer->sprite.Name(), "Monk_Skin1");

    Enter();
    EXPECT_EQ(Camp::Hero().thisRenderer->sprite.Name(), "Monk_Skin1");
    Camp::Hero().Direction(Direction::Right);
    Press("Costume"), Press("Skin_0"), Press("Wear"), Press("Leave"), Press("Leave");
    const SpriteRenderer& worn = *Camp::Hero().thisRenderer;
    EXPECT_EQ(worn.sprite.Name(), "Monk") << "he changes at once";
    EXPECT_EQ(std::pair(worn.flipX, worn.sortingOrder), std::pair(true, Character::DepthAt(4) + 1)) << "and stands as he stood";
}

TEST_F(HeroPages, ASeasonSellsItsOwnCostumes) {
    using Items = std::vector<std::pair<InventoryItemType, int>>;
    Enter();
    EXPECT_EQ(PlayerSelect::SkinPrice(PlayerType::Archer, 1)->items, (Items{{InventoryItemType::SkinToken, 10}}));
    services.EventTokens->eventTokenEvent = true;
    EXPECT_EQ(PlayerSelect::SkinPrice(PlayerType::Archer, 1)->items, (Items{{InventoryItemType::FallToken, 60}}));
    EXPECT_EQ(PlayerSelect::SkinPrice(PlayerType::Dwarf, 1)->items, (Items{{InventoryItemType::SkinToken, 10}}));
    EXPECT_FALSE(PlayerSelect::SkinPrice(PlayerType::Poor, 1)) << "he wins it with his last level";
    Press("Hero_Archer"), Press("Costume"), Press("Skin_1"), Press("Buy");
    EXPECT_TRUE(camp->play.Shows("Confirm")) << "he has no leaves";
}

TEST_F(HeroPages, TellHowHardEachHeroIs) {
    Enter();
    HeroInfoPanel& page = services.Ui->Get<HeroInfoPanel>();
    for (PlayerType hero : Kinds<PlayerType>()) {
        services.PlayerSelection->SelectPlayer(hero);
        page.Refresh();
        EXPECT_EQ(std::ranges::count_if(page.difficulty, [](auto& sword) { return sword->ActiveSelf(); }), RecordOf<PlayerData>(Name(hero)).difficulty) << Name(hero);
    }
}

// Experience takes him from one step to the next; those that open something cost materials.
TEST_F(HeroPages, StepsBeyondTheLastLevelOpenTalents) {
    using enum PlayerType;
    Store::SetText("Inventory", "PhotonCore_3;Chaosshard_1;AbyssEye_1;MonsterEssence3_30;MonsterEssence4_30;MonsterEssence5_30;Artifact0_3;Artifact1_4;Artifact2_3");
    Store::SetInt("Gold", 260'000);
    Store::SetText("SelectedPlayerType", "Monk");
    Infomation::playerLevel[Monk] = 5;
    Enter();
    Press("Hero_Monk");
    EXPECT_FALSE(camp->play.Shows("PlusLevelUp"));
    for (int step : {0, 2, 4}) {
        Infomation::playerPlusLevel[Monk] = step;
        Infomation::playerPlusExperience[Monk] = Infomation::playerPlusLevelNeedExp[step];
        camp->play.Wait(0.3);
        Press("PlusLevelUp");
        for (auto& count : services.Ui->Get<PlusLevelPanel>().materials->AllBelow<Text>())
            EXPECT_TRUE(count->shrinks || count->PreferredSize().x < count->Beside<RectTransform>()->Rect().size.x) << count->Get() << " is wider than its card";
        Press("PlusLevelUp"), Press("Welcome");
        EXPECT_EQ(Hero("Monk")["plus"], step + 1);
        EXPECT_EQ(Infomation::playerPlusExperience[Monk], 0);
    }
    EXPECT_EQ(services.Progression->Gold(), 210'000);
    EXPECT_EQ(ArtifactManager::Artifact(), (std::array<int, 8>{0, 1}));
    for (auto item : {InventoryItemType::PhotonCore, InventoryItemType::MonsterEssence5, InventoryItemType::Artifact0, InventoryItemType::AbyssEye})
        EXPECT_EQ(services.Inventory->GetItemCount(item), 0) << Name(item);

    Press("Talents"), Press("First_1"), Press("Choose"), Press("Second_2"), Press("Choose"), Press("Second_0"), Press("Choose"), Press("Ultimate_1"), Press("Choose");
    EXPECT_EQ(Hero("Monk")["talents"], nlohmann::json({"PunchingBag", "RechargeableBattery", "UltimateB"}));
    Press("First_1"), Press("Choose");
    EXPECT_EQ(Infomation::playerPassiveAlterA[Monk], -1) << "chosen again, it is given up";
}

// What a later version or a broken save holds: all pages open, and he chooses anew.
TEST_F(HeroPages, WhatDoesntExistIsChosenAnew) {
    for (auto& [key, value] : {std::pair{"PlayerLevel_Monk", 5}, {"PlayerPlusLevel_Monk", 99}, {"PlayerSkin_Monk", 7}, {"PlayerPassiveAlterA_Monk", 9}, {"PlayerPassiveAlterB_Monk", -8}, {"PlayerUltimateSkill_Monk", 5}, {"PlayerPiece_Archer", -99'999}, {"PlayerUnlock_Archer", -1}})
        Store::SetInt(key, value);
    Store::SetText("SelectedPlayerType", "Monk");
    Enter();
    Press("Costume"), Press("Leave"), Press("About"), Press("Close"), Press("Talents");
    EXPECT_EQ(Hero("Archer")["pieces"], 0);
    EXPECT_EQ(Hero("Archer")["open"], true);
    EXPECT_TRUE(Hero("Monk")["talents"].empty());
    for (const char* talent : {"First_0", "Second_0", "Ultimate_0"}) Press(talent), Press("Choose");
    EXPECT_EQ(Hero("Monk")["talents"], nlohmann::json({"CatClaws", "RechargeableBattery", "UltimateA"}));
}

// One of each: no two of them complete a synergy, so that none goes without saying.
TEST(Talents, LeaveAChoice) {
    for (PlayerType hero : Kinds<PlayerType>()) {
        const auto& [skins, first, second] = RecordOf<PlayerProgressData>(Name(hero));
        const std::size_t count = hero == PlayerType::Poor ? 0 : 3;
        EXPECT_EQ(std::set(first.begin(), first.end()).size(), count) << Name(hero);
        EXPECT_EQ(std::set(second.begin(), second.end()).size(), count) << Name(hero);
        std::vector<Kind> given;
        if (hero == PlayerType::Pirate) given.push_back(AlterType::Dice);  // he begins with one
        for (AlterType a : first)
            for (AlterType b : second) {
                std::vector<Kind> held = given;
                held.insert(held.end(), {a, b});
                for (const Recipe& recipe : Recipes())
                    EXPECT_FALSE(std::ranges::all_of(recipe.parts, [&](Kind part) { return part == Kind() || std::ranges::count(held, part) >= std::ranges::count(recipe.parts, part); }))
                        << Name(hero) << ": " << Name(a) << " and " << Name(b) << " make " << Name(recipe.gives);
            }
    }
}

}  // namespace
