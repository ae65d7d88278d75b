#include <algorithm>

#include "engine/Clock.h"
#include "engine/Input.h"
#include "engine/Tween.h"
#include "flow/TransitionManager.h"
#include "ui/CandlePanel.h"
#include "ui/TalkPanel.h"
#include "ui/UIManager.h"

namespace {

constexpr float popInTime = 0.3f, popOutTime = 0.1f;     // s
constexpr float popInScale = 0.8f, popOutScale = 0.2f;   // where it starts, and where it ends

}  // namespace

// ---- Popups ----

// The buttons of one that closes take no second finger.
static void TakeTouches(const Object& popup, bool takes) {
    if (auto group = popup.Find<CanvasGroup>()) group->interactable = takes;
}

// A note that lets touches through is read while he plays on.
static bool IsNote(const Object& popup) {
    const auto image = popup.Find<Image>();
    return image && !image->takesTouches;
}

UIManager::OpenedPopup* UIManager::Opened(const Object& popup) {
    auto found = std::ranges::find(openedPopups, popup.Id(), [](auto& opened) { return opened.popup.Id(); });
    return found == openedPopups.end() ? nullptr : &*found;
}

void UIManager::OpenPopup(Object& popup, Object& popupTransform) {
    const OpenedPopup* before = Opened(popup);
    if (popup.ActiveSelf() && !(before && before->isClosing)) return;
    std::erase_if(openedPopups, [&](auto& opened) { return !opened.popup || !opened.popup->ActiveSelf() || &*opened.popup == &popup; });
    openedPopups.push_back({&popup, &popupTransform});
    Tweens::Kill(popupTransform);
    popupTransform.LocalScale(popInScale);
    TakeTouches(popup, true);
    popup.SetAsLastSibling();  // over all that was there
    if (services.Transitions && !IsNote(popup)) services.Transitions->ResetFloorText(true);  // a floor's name lies higher still
    popup.SetActive(true);
    Interface::Opened(popup);
    Tween::Scale(popupTransform, 1, popInTime).SetEase(Ease::OutBack).SetUnscaled();
}

void UIManager::ClosePopup(Object& popup, Object& popupTransform) {
    OpenedPopup* opened = Opened(popup);
    if (!popup.ActiveSelf() || (opened && opened->isClosing)) return;  // two fingers ask for it in every frame
    if (!opened) opened = &openedPopups.emplace_back(OpenedPopup{&popup, &popupTransform});
    opened->isClosing = true;
    TakeTouches(popup, false);
    Tweens::Kill(popupTransform);
    const Ref<CanvasGroup> group = popup.Find<CanvasGroup>();
    if (group) Tween::Fade(*group, 0, popOutTime).SetUnscaled();  // a scene behind the window is higher than the screen
    Tween::Scale(popupTransform, popOutScale, popOutTime).SetEase(Ease::Linear).SetUnscaled().OnKill(this, [this, popup = Ref(&popup), group] {
        if (group) Tweens::Kill(*group), group->alpha = 1;
        const OpenedPopup* closed = popup ? Opened(*popup) : nullptr;
        if (closed && closed->isClosing) popup->SetActive(false);  // else it was opened again meanwhile
    });
}

Ref<Object> UIManager::TopPopup() const {
    for (auto opened = openedPopups.rbegin(); opened != openedPopups.rend(); ++opened)
        if (!opened->isClosing && IsShown(opened->popup) && !IsNote(*opened->popup)) return opened->popup;
    return nullptr;
}

bool UIManager::CloseTopPopup() {
    const Ref<Object> top = TopPopup();
    if (!top) return false;
    if (auto popup = top->Find<Popup>()) popup->Back();
    else ClosePopup(*top, *Opened(*top)->frame);
    return true;
}

void UIManager::CloseWithRun() {
    Get<TalkPanel>().End();
    const Object* const fireCards = &Get<CandlePanel>().ThisObject();
    for (auto& [popup, popupFrame, isClosing] : std::vector(openedPopups))
        if (popup && popup != pausePanel && &*popup != fireCards) ClosePopup(*popup, *popupFrame);
}

void UIManager::CloseAtTwoFingers() {
    if (Input::Touches().size() < 2) return;
    for (std::size_t i = openedPopups.size(); i-- > 0;)
        if (auto popup = openedPopups[i].popup ? openedPopups[i].popup->Find<Popup>() : nullptr; popup && popup->endsByTwoFingers) popup->Close();
}

Routine UIManager::ShowUntilInput(Ref<Object> popup, UntilInput how) {
    popup->SetAsLastSibling();
    const Ref<Popup> window = popup->Find<Popup>();  // moves the same part of it as the back key, which may close it, too
    how.pops ? window->Open() : popup->SetActive(true);
    co_await WaitFor{.seconds = how.least, .realTime = !how.inGameTime};
    co_await Until([how, end = Clock::unscaledTime + how.most] { return Input::AnyPressed() || (how.most > 0 && Clock::unscaledTime >= end); });
    if (!popup) co_return;
    if (const auto answer = popup->FindBelow<Button>(); answer && Input::AnyPressed()) answer->Press();  // the only one, wherever he touched
    how.pops ? window->Close() : popup->SetActive(false);
}

// ---- The common dim ----

void UIManager::FadeInCommonDim(const Dim& dim) {
    if (!commonDim) return;
    if (dim.front) std::erase_if(dims, [&](auto& other) { return other.front == dim.front; });
    dims.push_back(dim);
    PutDim(dim);
}

void UIManager::PutDim(const Dim& dim) {
    auto image = commonDim->Find<Image>();
    if (image && (!commonDim->ActiveSelf() || image->colour.a <= 0)) image->colour = clear;
    commonDim->SetActive(true);
    if (dim.onTop) {
        commonDim->SetAsLastSibling();
        if (dim.front) dim.front->SetAsLastSibling();
    } else {
        commonDim->SetAsFirstSibling();
    }
    SetCommonDimClickAction(dim.onClick);
    if (!image) return;
    Tweens::Kill(*image);
    Tween::Fade(*image, dim.alpha, dim.seconds).SetUnscaled();
}

// The newest to have asked for it lets it go. A panel that still needs it gets it back, with its place and its tap.
void UIManager::FadeOutCommonDim(float seconds) {
    if (!commonDim || !commonDim->ActiveSelf()) return;
    if (!dims.empty()) dims.pop_back();
    std::erase_if(dims, [&](auto& dim) {
        const OpenedPopup* popup = dim.front ? Opened(*dim.front) : nullptr;
        return !IsShown(dim.front) || (popup && popup->isClosing);
    });
    if (!dims.empty()) return PutDim(dims.back());

    SetCommonDimClickAction({});
    auto image = commonDim->Find<Image>();
    if (!image) return commonDim->SetActive(false);
    Tweens::Kill(*image);
    Tween::Fade(*image, 0, seconds).SetUnscaled().OnComplete(this, [this] { commonDim->SetActive(false); });
}

void UIManager::SetCommonDimClickAction(std::function<void()> onClick) {
    if (!commonDim) return;
    Ref<Button> button = commonDim->Find<Button>();
    if (!button) button = &commonDim->Add<Button>(), button->sound = SoundClip("Button"), button->pressedScale = 1, button->disabledTint = white;
    button->ClearClick();
    button->interactable = bool(onClick);
    if (onClick) button->OnClick(this, std::move(onClick));
}
