#include "ui/RevivePanel.h"

#include "characters/Player.h"
#include "data/ItemTypes.h"
#include "data/StringManager.h"
#include "engine/Clock.h"
#include "engine/Tween.h"
#include "flow/GameManager.h"
#include "flow/TransitionManager.h"
#include "meta/Buy.h"
#include "meta/Infomation.h"
#include "meta/RewardOfferGrants.h"
#include "platform/ProgressionFunnel.h"
#include "ui/PriceTag.h"
#include "ui/Standstill.h"
#include "ui/UIManager.h"

COMPONENT(RevivePanel);

constexpr float chance = 10, breath = 0.5f;  // s, after a moment to see what is asked
constexpr int reviveNeedHourglass[] = {1, 3, 5, 10, 20};

int RevivePanel::PriceOf(int revival) { return reviveNeedHourglass[std::min<std::size_t>(static_cast<std::size_t>(revival), std::size(reviveNeedHourglass) - 1)]; }

static Player& Hero() { return *services.Game->CurPlayer(); }

Routine RevivePanel::Offer() {
    co_await While([] { return Tweens::IsTweening(Hero().ThisObject()) || Clock::timeScale == 0; });  // he may look away as he falls
    if (services.Progression->GaveUp()) {
        Hero().IsRevive = 1;
        co_return;
    }
    left = chance + breath;
    isAsking = true;
    Open();
    const bool isFirst = Hero().ReviveCount < 1;
    above->sprite = "Portrait_" + Hero().thisRenderer->sprite.Name();
    question->Set(services.Strings->GetString(Hero().FightsOnShield() ? "ReviveQuestionShield" : "ReviveQuestion", Hero().OfferedLife()));
    gift->SetActive(isFirst);
    for (auto& paid : {pay, purse}) paid->SetActive(!isFirst);
    ProgressionFunnel::RecordCurrent("revive_offer_shown", isFirst ? "ad=1" : "ad=0");
    Standstill time;
    for (; left > 0 && isAsking; left -= Clock::delta) {
        if (services.Transitions->isPopup) Answer(2);  // the last boss has fallen after him, so he has won
        time.Set(services.Ui->TopPopup().Id() != ThisObject().Id());  // a window lies over it
        timer->SetSilently(std::min(left, chance) / chance);
        seconds->Set(static_cast<int>(std::ceil(std::min(left, chance))));
        co_await NextFrame;
    }
    if (!isAsking) co_return;
    ProgressionFunnel::RecordCurrent("revive_offer_timed_out");
    Answer(1);
}

void RevivePanel::Refresh() {
    if (!isAsking) return;
    gift->Child("Price")->Find<PriceTag>()->Show({});
    pay->Child("Price")->Find<PriceTag>()->Show({.items = {{InventoryItemType::Hourglass, PriceOf(Hero().ReviveCount)}}});
}

bool RevivePanel::IsRunning() const { return isAsking && left <= chance && !Tweens::IsTweening(Hero().ThisObject()); }

void RevivePanel::Answer(int answer) {
    isAsking = false;
    Hero().IsRevive = answer;
    ProgressionFunnel::RecordCurrent("revive_offer_closed");
    Close();
}

void RevivePanel::Accept(const char* source) {
    Hero().PendingReviveAnalyticsSource = source;
    Answer(2);
}

bool RevivePanel::Pay(int hourglasses, const std::string& step) {
    ProgressionFunnel::RecordCurrent(step + "_requested");
    const bool isPaid = BuyForGood({.items = {{InventoryItemType::Hourglass, hourglasses}}}, [] {});
    if (!isPaid) ProgressionFunnel::RecordCurrent(step + "_unavailable");
    return isPaid;
}

// He may have got health back meanwhile, which costs nothing.
void RevivePanel::Hourglass() {
    if (!IsRunning()) return;
    if (Hero().ExistHP()) return Answer(2);
    if (Pay(PriceOf(Hero().ReviveCount), "revive_item")) Accept("Hourglass");
}

void RevivePanel::Free() {
    if (!IsRunning()) return;
    ProgressionFunnel::RecordCurrent("revive_ad_requested");
    RewardOfferGrants::ReviveReward();
}

void RevivePanel::Decline() {
    if (!IsAsking()) return;
    if (Hero().ExistHP()) return Answer(2);
    ProgressionFunnel::RecordCurrent("revive_declined");
    Answer(1);
}
