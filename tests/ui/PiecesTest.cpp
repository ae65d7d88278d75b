#include "../Camp.h"
#include "data/ItemTypes.h"
#include "engine/Sound.h"
#include "ui/GainPopup.h"
#include "ui/LevelPicker.h"
#include "ui/ResultView.h"
#include "ui/UIManager.h"

TEST(LevelPicker, KeepsWithinWhatWasReached) {
    LevelPicker& picker = Object::Make("Picker").Add<LevelPicker>();
    picker.shown = &Object::Make("Text").Add<Text>();
    struct Case { int now, highest; std::vector<std::pair<int, int>> steps; } cases[] = {
        {5, 12, {{10, 12}, {1, 12}, {-10, 2}, {-10, 1}, {-1, 1}}}, {7, 0, {{-1, 6}, {1, 0}}}};
    for (auto& [now, highest, steps] : cases) {
        picker.Begin(now, 1, highest);
        for (auto [by, level] : steps) {
            picker.Step(by);
            EXPECT_EQ(picker.Level(), level);
            EXPECT_EQ(picker.shown->Get(), std::to_string(level));
        }
    }
}

TEST(Gains, StayUntilANewTouch) {
    Camp camp;
    UIManager& ui = *services.Ui;
    auto panels = [&] { return camp.play.State()["panels"].size(); };
    const std::function<void()> shows[] = {
        [&] { ui.Get<GainPopup>().Show("TakeAll", {Prize::Gold(300), {InventoryItemType::Hourglass, 2}, {InventoryItemType::SkinToken, 5}, {InventoryItemType::SpiritCore, 1}}); },
        [&] { ui.Start(ui.Get<ResultView>().Show({.news = "NewHero", .picture = "Portrait_Monk", .name = "Monk", .stars = 1, .pieces = {{3, 11, 20}}})); }};
    for (auto& show : shows) {
        show();
        camp.play.Touch(270, 500).Wait(2);
        EXPECT_EQ(panels(), 1) << "the finger was on its way already";
        SoundDevice::TakeHeard();
        camp.play.Touch(270, 500).Wait(0.3);
        EXPECT_EQ(panels(), 0);
        EXPECT_EQ(SoundDevice::TakeHeard(), std::vector<std::string>{"Button"});
    }
    EXPECT_EQ(ui.Get<ResultView>().count->Get(), "11/20");
}
