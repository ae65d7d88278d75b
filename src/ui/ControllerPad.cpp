#include "ui/ControllerPad.h"

#include <algorithm>
#include <limits>

#include "characters/SwipeDetector.h"
#include "engine/Log.h"
#include "engine/Tween.h"
#include "meta/Infomation.h"
#include "ui/BottomMenu.h"
#include "ui/UIManager.h"

COMPONENT(ControllerPad);

constexpr const char* controllerRatioText[] = {"70%", "60%", "50%"};  // of the screen's width, for each size
constexpr float changeTime = 2;  // s, to hold the button that makes the pad small or large
constexpr float slip = 6;        // canvas units, by which a thumb misses the pad

void ControllerPad::OnCreated() {
    Change->Listen(PointerEvents::Down, this, [this](const Pointer&) { BeginChange(); });
    Change->Listen(PointerEvents::Up, this, [this](const Pointer&) { EndChange(true); });
    Change->Listen(PointerEvents::Exit, this, [this](const Pointer&) { EndChange(false); });  // also when something covers it
}

void ControllerPad::OnDisabled() {
    EndChange(false);
    services.Input->CancelControllerInput(ThisObject());
}

void ControllerPad::UpdateControllerVisibility() {
    const Infomation& profile = *services.Progression;
    const bool isOneHand = profile.OneHandMode(), isRight = profile.ControllerDir() != 0, isMini = profile.ControllerMiniMode();
    controllerCenter->SetActive(!isOneHand && !isMini);
    controllerCenterMini->SetActive(!isOneHand && isMini);
    Change->ThisObject().SetActive(!isOneHand);
    for (std::size_t size = 0; size < controllerLeft.size(); ++size) {
        const bool isChosen = isOneHand && static_cast<int>(size) == profile.ControllerSize();
        controllerLeft[size]->SetActive(isChosen && !isRight);
        controllerRight[size]->SetActive(isChosen && isRight);
    }
    for (auto& text : ratioTexts) text->Set(controllerRatioText[std::clamp(profile.ControllerSize(), 0, 2)]);
    controllerLeftButton->SetActive(isOneHand && !isRight);
    controllerRightButton->SetActive(isOneHand && isRight);
}

bool ControllerPad::CanSteer() const { return !isExternal || services.Ui->Get<BottomMenu>().CanShowExternalController(); }

void ControllerPad::Steer(Direction way) {
    if (!CanSteer()) return;
    switch (way) {
    case Direction::Up: return services.Input->SwipeUpButton();
    case Direction::Down: return services.Input->SwipeDownButton();
    case Direction::Left: return services.Input->SwipeLeftButton();
    default: return services.Input->SwipeRightButton();
    }
}

Ref<Object> ControllerPad::ButtonNear(Vec2 screen) const {
    if (!ThisObject().IsActive() || !CanSteer()) return nullptr;
    const Vec2 point = Canvas::Of(ThisObject())->ToCanvas(screen);
    Ref<Object> nearest;
    float least = std::numeric_limits<float>::max();
    for (Direction way : {Direction::Up, Direction::Down, Direction::Left, Direction::Right}) {
        const auto button = GetSwipeButton("SwipeButton_" + std::string(Name(way)));
        if (!button) continue;
        Rectangle pad = RectTransform::Of(*button->ThisObject().Parent())->WorldRect();
        pad = {pad.min - Vec2{slip, slip}, pad.size + Vec2{2 * slip, 2 * slip}};
        if (!pad.Contains(point)) continue;
        const float distance = Distance(RectTransform::Of(button->ThisObject())->WorldRect().Centre(), point);
        if (distance < least) least = distance, nearest = &button->ThisObject();
    }
    return nearest;
}

void ControllerPad::OneHandSwap() {
    services.Progression->ControllerDir(services.Progression->ControllerDir() == 0 ? 1 : 0);
    UpdateControllerVisibility();
}

void ControllerPad::OneHandSizeChange() {
    services.Progression->ControllerSize((services.Progression->ControllerSize() + 1) % static_cast<int>(controllerLeft.size()));
    UpdateControllerVisibility();
}

void ControllerPad::BeginChange() {
    if (!CanSteer()) return;
    Tweens::Kill(*changeIndicator);
    changeIndicator->fillAmount = 0;
    Tween::FillAmount(*changeIndicator, 1, changeTime).SetEase(Ease::Linear);
}

void ControllerPad::EndChange(bool counts) {
    const bool isFull = changeIndicator->fillAmount >= 1;
    Tweens::Kill(*changeIndicator);
    changeIndicator->fillAmount = 0;
    if (!counts || !isFull || !CanSteer()) return;
    services.Progression->ControllerMiniMode(!services.Progression->ControllerMiniMode());
    UpdateControllerVisibility();
}

Ref<Button> ControllerPad::GetSwipeButton(const std::string& buttonName) const {
    Ref<Button> found;
    for (auto& button : ThisObject().AllBelow<Button>())
        if (button->ThisObject().name == buttonName && (!found || button->ThisObject().IsActive())) found = button;
    if (!found) Log::Warning("no button " + buttonName + " on the pad");
    return found;
}
