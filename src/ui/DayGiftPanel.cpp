#include "ui/DayGiftPanel.h"

#include "data/ItemTypes.h"
#include "data/StringManager.h"
#include "engine/platform/Platform.h"
#include "flow/GameManager.h"
#include "ui/Alram.h"
#include "ui/GainPopup.h"
#include "ui/UIManager.h"
#include "world/SoundManager.h"

COMPONENT(DayGiftPanel);
COMPONENT(DayGiftButton);

static std::vector<Prize> GainsOf(const DailyWeekRewardManager::Gift& gift) {
    std::vector<Prize> gains;
    for (auto& [item, count] : gift) gains.push_back(item == ItemType::Gold ? Prize::Gold(count) : Prize(*Same<InventoryItemType>(item), count));
    return gains;
}

static void ShowParts(const Object& card, const std::vector<Prize>& gains) {
    Object& parts = *card.Child("Parts");
    for (int i = 0; i < parts.ChildCount(); ++i) {
        Object& part = parts.Child(i);
        part.SetActive(i < static_cast<int>(gains.size()));
        if (!part.ActiveSelf()) continue;
        const Prize& gain = gains[static_cast<std::size_t>(i)];
        part.Child("Icon")->Find<Image>()->sprite = gain.picture;
        part.Child("Count")->Find<Text>()->Set(gain.count);
    }
}

void DayGiftPanel::Refresh() {
    const DailyWeekRewardManager& gifts = *services.DailyWeekReward;
    if (!gifts.IsGiftReady()) return;  // it was taken: the window goes as it is
    week->SetActive(gifts.IsWeekOpen());
    choices->SetActive(!gifts.IsWeekOpen());
    for (int day = 0; week->ActiveSelf() && day < gifts.daysOfWeek; ++day) {
        Object& card = week->Child(day);
        ShowParts(card, day < gifts.Day() ? std::vector<Prize>() : GainsOf(gifts.OfWeek(day)));
        card.Find<Image>()->sprite = Sprite(day == gifts.Day() ? "UI_CardSelected" : "UI_Card");
        card.Child("Had")->SetActive(day < gifts.Day());
    }
    for (int choice = 0; choices->ActiveSelf() && choice < gifts.choices; ++choice) {
        ShowParts(choices->Child(choice), GainsOf(gifts.OfChoice(choice)));
        choices->Child(choice).Find<Image>()->sprite = Sprite(choice == chosen ? "UI_CardSelected" : "UI_Card");
    }
}

void DayGiftPanel::Take() {
    DailyWeekRewardManager& gifts = *services.DailyWeekReward;
    const auto gift = gifts.IsWeekOpen() ? gifts.SelectDailyWeekReward() : gifts.SelectDailyReward(chosen);
    Close();
    if (gift) Show(*gift);
    else if (!Platform::isOnline) services.Alert->Open({}, services.Strings->GetString("NoInternet"), 1);
}

void DayGiftPanel::Show(const DailyWeekRewardManager::Gift& gift) {
    services.Sound->PlayOneShotSFX(services.Sound->boxOpenSFX);
    services.Ui->Get<GainPopup>().Show("DayGift", GainsOf(gift));
}

// Who has just set out finds nothing to take in the next room.
static bool IsOffered() { return services.Game->FloorStart() && services.DailyWeekReward->IsGiftReady(); }

void DayGiftButton::Refresh() { DayGift->SetActive(IsOffered()); }
void DayGiftButton::OpenDailyPopup() { if (IsOffered()) services.Ui->Get<DayGiftPanel>().Open(); }
