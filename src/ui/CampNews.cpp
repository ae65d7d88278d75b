#include "ui/CampNews.h"

#include <fmt/format.h>

#include "data/ItemTypes.h"
#include "data/NPCTypes.h"
#include "data/Pictures.h"
#include "data/StringManager.h"
#include "dungeon/Gate.h"
#include "dungeon/GridManager.h"
#include "dungeon/MapLobby.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Input.h"
#include "flow/AbyssManager.h"
#include "flow/ArcadeManager.h"
#include "flow/TransitionManager.h"
#include "meta/Buy.h"
#include "meta/InventoryManager.h"
#include "tutorial/Lesson.h"
#include "ui/Alram.h"
#include "ui/DayGiftPanel.h"
#include "ui/GainPopup.h"
#include "ui/TextController.h"
#include "ui/UIManager.h"
#include "world/EventTokenManager.h"
#include "world/SoundManager.h"

COMPONENT(CampNews);
COMPONENT(OldTokensPanel);
COMPONENT(NoticePanel);

constexpr float breath = 0.5f;   // s, between two of them
constexpr float bannerTime = 4;  // s, until a window may hide it

static bool IsGateOpening() {
    const auto camp = services.Grid->curMap.As<MapLobby>();
    return camp && camp->exitGate && camp->exitGate->IsOpening();  // he waits for it, and goes
}

bool CampNews::IsQuiet() {
    return services.Grid->IsAtHome() && services.Game->FloorStart() && !services.Transitions->isTransition && !services.Game->IsCovered() &&
           Clock::timeScale == 1 && services.Game->selectedNPC == NPCType::Total && !services.Texts->isTextControl && !services.Alert->IsOpend() &&
           !services.Ui->HasOpenPopup() && !IsGateOpening();
}

Routine CampNews::GiveEye() {
    AbyssManager& abyss = *services.Abyss;
    Buy({}, [&abyss] { abyss.AbyssEyeClear = false, services.Inventory->AddItem(InventoryItemType::AbyssEye, 1); });
    services.Sound->PlayOneShotSFX(services.Sound->boxOpenSFX);
    services.Ui->Get<GainPopup>().Show("AbyssEyeGift", {{InventoryItemType::AbyssEye, 1}});
    co_await Seconds(breath);
}

Routine CampNews::GiveArcadeNews() {
    const auto won = services.Arcade->TakeNews();
    if (won.empty()) co_return;
    services.Sound->PlayOneShotSFX(services.Sound->boxOpenSFX);
    services.Ui->Get<GainPopup>().Show("ArcadeClearReward_Title", won, "Portrait_Arcade");
    co_await Seconds(breath);
}

// What comes while he walks, his next swipe would close unread.
Routine CampNews::Rest() {
    constexpr float rest = 0.8f;  // s, longer than from one swipe to the next
    for (float still = 0; still < rest; co_await NextFrame) still = IsQuiet() && !Input::AnyHeld() ? still + Clock::delta : 0;
}

Routine CampNews::Tell() {
    AbyssManager& abyss = *services.Abyss;
    co_await Start(Rest());  // who goes straight back down hears of it next time
    if (abyss.AbyssEyeClear) {
        co_await Start(GiveEye());
        co_await Start(Rest());
    }
    co_await Start(GiveArcadeNews());
    co_await Start(Rest());
    if (services.EventTokens->OldToken()) services.Ui->Get<OldTokensPanel>().Open();
    co_await Start(Rest());
    if (const int before = std::exchange(abyss.untoldLimit, 0)) {
        services.Ui->AbyssLevelLimitUp(before, abyss.AbyssLevelLimit());
        co_await Seconds(bannerTime);
    }
    for (;; co_await Seconds(breath)) {
        co_await Start(Rest());
        if (std::exchange(services.DailyWeekReward->hasCome, false)) DayGiftPanel::Show(services.DailyWeekReward->OfChoice(DailyWeekRewardManager::both));
        else if (NoticePanel::IsDue() && !Lesson::HasSpoken()) services.Ui->Get<NoticePanel>().Open();
    }
}

// ---- Tokens of a feast that is over ----

void OldTokensPanel::OnEnabled() {
    const auto kind = services.EventTokens->OldToken();
    if (!kind) return;
    const int count = services.Inventory->GetItemCount(*kind), worth = EventTokenManager::GoldFor(count);
    token->Child("Icon")->Find<Image>()->sprite = Sprite(PictureOf(*kind));
    token->Child("Count")->Find<Text>()->Set(count);
    gold->Child("Icon")->Find<Image>()->sprite = services.Ui->GetItemSprite(ItemType::Gold, worth);
    gold->Child("Count")->Find<Text>()->Set(worth);
}

void OldTokensPanel::ExchangeEventToken() {
    services.EventTokens->ExchangeEventToken();
    Close();
}

// ---- The notice ----

static std::optional<BusinessDay> shownOn;  // once a day, however often he comes home
static const AtStart reset(AtStart::ResetStatics, [] { shownOn.reset(); });

bool NoticePanel::IsDue() {
    const auto today = services.DailyWeekReward->Today();
    if (!today || shownOn == today) return false;
    const double ahead = NoticeDate() - *today;  // s
    return ahead < 0 || (ahead > 24 * 3600 && NoticeDate() != DateTime::Latest());  // a wrong clock was believed; or he never wants it
}

void NoticePanel::OnEnabled() {
    shownOn = services.DailyWeekReward->Today();
    if (shownOn) advice->Key(fmt::format("Notice_{}", shownOn->DayOfWeek()));
}

void NoticePanel::NoticeCloseToday() {
    if (const auto today = services.DailyWeekReward->Today()) NoticeDate = *today;
    Close();
}
