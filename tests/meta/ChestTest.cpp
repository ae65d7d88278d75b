#include "../Camp.h"
#include "../TemporaryFolder.h"
#include "data/ItemTypes.h"
#include "data/PlayerTypes.h"
#include "engine/platform/Platform.h"
#include "meta/Infomation.h"
#include "meta/InventoryManager.h"
#include "meta/TreasureManager.h"
#include "platform/Manager.h"
#include "ui/ChestPanel.h"
#include "ui/GainPopup.h"
#include "ui/UIManager.h"
#include "world/Chest.h"

namespace {

class ChestTest : public testing::Test {
protected:
    ChestTest() {
        Platform::UseEmbedded(folder.path, "");
        DateTime::SetUtcNow(DateTime(2025, 3, 1, 12));
    }
    ~ChestTest() override { Platform::Close(); }

    static void Later(Play& play, double minutes) {
        DateTime::SetUtcNow(DateTime::UtcNow() + minutes * 60);
        services.ServerTime->RequestTrustedServerTime();
        play.Wait(0.6);
    }
    TemporaryFolder folder;
};

struct Health {
    int hp, maxHP, shield;
    bool operator==(const Health&) const = default;
};
Health Now() { return {Camp::Hero().HP(), Camp::Hero().GetMaxHP(), Camp::Hero().Shield()}; }

}  // namespace

TEST_F(ChestTest, LevelFollowsFromExperienceHoweverDamaged) {
    for (auto [level, experience, isLevel, isExperience] : {std::array{0, 0, 0, 0}, {3, 4, 3, 10}, {8, 0, 8, 50}, {1, 7, 2, 7}, {12, -5, 8, 50}, {-3, 900, 8, 50}, {0, 49, 7, 49}}) {
        Store::SetInt("ChestLevel", level);
        Store::SetInt("ChestExperience", experience);
        EXPECT_EQ(std::pair(TreasureManager::ChestLevel(), TreasureManager::ChestExperience()), std::pair(isLevel, isExperience)) << level << " " << experience;
    }
}

TEST_F(ChestTest, GivesNowAndThenAndGrows) {
    Store::SetInt("ChestExperience", 13);
    Camp camp;
    TreasureManager& chest = *services.Treasures;
    camp.play.Wait(0.2);
    const int gold = services.Progression->Gold(), hourglasses = services.Inventory->GetItemCount(InventoryItemType::Hourglass);
    EXPECT_FALSE(chest.Take(ChestGift::Buff)) << "not before its fifth level";
    Camp::Stand(7, 7);
    camp.play.Key("Up").Wait(0.6).Press("Gift_Gold").Wait(0.1).Press("Take").Wait(0.5).Press("Take").Wait(0.5);  // and thanks
    EXPECT_FALSE(chest.Take(ChestGift::Gold));
    EXPECT_TRUE(chest.Take(ChestGift::Hourglass));
    EXPECT_EQ(Objects::First<Chest>()->picture->sprite.Name(), "Chest_Silver");
    EXPECT_EQ(services.Progression->Gold(), gold + 700);
    EXPECT_EQ(services.Inventory->GetItemCount(InventoryItemType::Hourglass), hourglasses + 2);
    EXPECT_EQ(camp.play.State()["chest"], nlohmann::json::parse(R"({"level": 4, "experience": 15})"));
    Later(camp.play, 61);
    EXPECT_TRUE(chest.Take(ChestGift::Hourglass));
    EXPECT_FALSE(chest.Take(ChestGift::Gold));
    Later(camp.play, 60);
    EXPECT_TRUE(chest.Take(ChestGift::Gold));
    EXPECT_TRUE(chest.Take(ChestGift::Buff));

    EXPECT_EQ(Script::Do("enter Crossing"), "ok");
    camp.play.Until(&Camp::IsPlaying);
    Later(camp.play, 120);
    EXPECT_TRUE(ChestPanel::Take(ChestGift::Gold));
    EXPECT_FALSE(services.Ui->Get<GainPopup>().ThisObject().IsActive()) << "nothing more covers the room";
}

// To each hero what he can use, for half an hour of the trusted clock, whatever he or the device does meanwhile.
TEST_F(ChestTest, BuffLastsHalfAnHour) {
    Store::SetInt("ChestExperience", 50);
    Camp camp;
    TreasureManager& chest = *services.Treasures;
    camp.play.Wait(0.2);
    using enum PlayerType;
    const std::pair<PlayerType, Health> gains[] = {{SwordMan, {3, 3, 2}}, {DarkSwordMan, {0, 0, 5}}, {Berserker, {5, 5, 0}}, {Poor, {3, 3, 2}}};
    for (auto& [type, gain] : gains) {
        services.Game->SwitchPlayer(type);
        const Health before = Now();
        const float block = Camp::Hero().GetShieldRate();
        ASSERT_TRUE(chest.Take(ChestGift::Buff));
        Later(camp.play, 29);
        EXPECT_EQ(Now(), (Health{before.hp + gain.hp, before.maxHP + gain.maxHP, before.shield + gain.shield})) << Name(type);
        EXPECT_EQ(Camp::Hero().GetShieldRate(), block + 10);
        Later(camp.play, 2);
        EXPECT_EQ(Now(), before) << Name(type);
    }

    services.Game->SwitchPlayer(SwordMan);
    const Health before = Now();
    ASSERT_TRUE(chest.Take(ChestGift::Buff));
    Later(camp.play, -0.5);                    // the trusted time was corrected
    EXPECT_TRUE(chest.IsBuffOn());
    services.Game->SwitchPlayer(Berserker);
    camp.play.Wait(0.5);
    EXPECT_TRUE(chest.IsBuffOn() && chest.PlusHP == 5) << "the next one has it, too";
    services.Game->SwitchPlayer(SwordMan);
    EXPECT_EQ(Now(), before);
    Store::SetText("TreasureBuffTime", (DateTime::UtcNow() + 45 * 60).TextWithOffset());
    camp.play.Wait(0.5);
    EXPECT_FALSE(chest.IsBuffOn()) << "so long can't be";
}
