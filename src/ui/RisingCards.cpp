#include "ui/RisingCards.h"

#include "engine/Tween.h"
#include "engine/ui/Controls.h"

COMPONENT(RisingCards);

constexpr float depth = 200;                        // canvas units
constexpr float riseTime = 0.3f, interval = 0.08f;  // s

void RisingCards::Rise(int first) {
    Interface::Settle(ThisObject());
    const auto cards = ThisObject().Children();
    for (std::size_t i = 0; i < cards.size(); ++i) {
        RectTransform& card = *RectTransform::Of(*cards[(static_cast<std::size_t>(first) + i) % cards.size()]);
        Tweens::Kill(card, true);
        const float place = card.AnchoredPosition().y;
        Tween::AnchoredMoveY(card, place, riseTime).From(place - depth).SetDelay(interval * static_cast<float>(i)).SetEase(Ease::OutBack).SetUnscaled();
    }
    Start(Hold(riseTime + interval * static_cast<float>(cards.size())));
}

Routine RisingCards::Hold(float seconds) {
    CanvasGroup& group = *Beside<CanvasGroup>();
    group.interactable = false;
    co_await RealSeconds(seconds);
    group.interactable = true;
}
