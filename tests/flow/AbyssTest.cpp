#include <gtest/gtest.h>

#include "../Camp.h"
#include "dungeon/MapBossStage.h"
#include "flow/AbyssManager.h"
#include "ui/HudPanel.h"
#include "ui/UIManager.h"

namespace {

TEST(AbyssLevels, RiseOnlyAsFarAsTheyMay) {
    for (auto [stored, limit] : {std::pair{0, 100}, {100, 100}, {300, 300}}) {
        Store::SetInt("AbyssLevelLimit", stored);
        EXPECT_EQ(AbyssManager::AbyssLevelLimit(), limit);
    }
    AbyssManager::AbyssLevelLimit(9950 + 100);
    EXPECT_EQ(AbyssManager::AbyssLevelLimit(), 9999);
}

TEST(AbyssLevels, RiseAtOnceForWhoHasWonAtTheHighest) {
    Store::SetInt("AbyssLevel", 100);
    Camp camp;
    ASSERT_EQ(Script::Do("enter BossMap_AbyssEye"), "ok");
    camp.play.Wait(1).Until(&Camp::IsPlaying, 20);
    Camp::Room().Beside<MapBossStage>()->boss->FinishOff();
    camp.play.Until([] { return services.Transitions->isPopup; });
    AbyssManager::AbyssLevel = 0;              // he chooses another one before he stands still in the camp
    Camp::Return(camp.play);
    EXPECT_EQ(AbyssManager::AbyssLevelLimit(), 200);
    camp.play.Until([&] {
        if (camp.play.Shows("Take")) camp.play.Press("Take");  // other news
        return AbyssManager::untoldLimit == 0;
    }, 20);
}

TEST(AbyssLevels, AreSeenFromTheHundredthOn) {
    Camp camp;
    for (auto [level, isSeen] : {std::pair{99, false}, {100, true}}) {
        AbyssManager::AbyssLevel = level;
        camp.play.Wait(0.2);
        EXPECT_EQ(services.Ui->Hud().hardcoreIcon->IsActive(), isSeen) << level;
    }
    services.Abyss->WeaknessOn();
    EXPECT_TRUE(services.Ui->Hud().weakness->IsActive());
    camp.play.Wait(2.1);
    EXPECT_FALSE(services.Ui->Hud().weakness->IsActive());
}

}  // namespace
