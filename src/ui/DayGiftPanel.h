#pragma once

#include "meta/DailyWeekRewardManager.h"
#include "ui/Panel.h"

// The gift of the day: what the week brings, or a choice.
class DayGiftPanel : public Popup {
public:
    void Refresh() override;
    void Choose(int choice) { chosen = choice, Refresh(); }
    void Take();
    OPERATIONS(Choose, Take);
    static void Show(const DailyWeekRewardManager::Gift& gift);  // what he has got

    FIELD(Ref<Object>, week);
    FIELD(Ref<Object>, choices);

private:
    int chosen = 1;
};

// Its button, in the camp while a gift waits.
class DayGiftButton : public Panel {
public:
    void Refresh() override;
    void OpenDailyPopup();
    OPERATIONS(OpenDailyPopup);
    FIELD(Ref<Object>, DayGift);
};
