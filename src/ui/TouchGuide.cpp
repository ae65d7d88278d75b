#include "ui/TouchGuide.h"

#include "data/ItemTypes.h"
#include "engine/Clock.h"
#include "engine/Input.h"
#include "engine/Tween.h"
#include "meta/InventoryManager.h"
#include "ui/BottomMenu.h"
#include "ui/InventoryPanel.h"
#include "ui/UIManager.h"

COMPONENT(TouchGuide);

// Canvas units
constexpr float margin = 1.5f;     // of the frame around its control
constexpr float swipeLength = 28;
constexpr float swipeTime = 1.1f;  // s

void TouchGuide::OnCreated() { Tween::AnchoredMoveY(*hand, swipeLength, swipeTime).SetEase(Ease::OutCubic).SetLoops(-1).SetUnscaled(); }

void TouchGuide::Ask(Touch what) {
    asked = what;
    ThisObject().SetActive(what != Touch::Nothing);
    if (ThisObject().IsActive()) OnLateTick();  // his hand lies in the middle until then
}

Ref<Object> TouchGuide::Control() const {
    const BottomMenu& menu = services.Ui->Get<BottomMenu>();
    switch (asked) {
    case Touch::Nothing: break;
    case Touch::Step: return &menu.pad->GetSwipeButton("SwipeButton_Up")->ThisObject();
    case Touch::Fold: return menu.menuFolderAnimator->ThisObject().Parent();
    case Touch::SilverKey: {
        const auto& items = services.Inventory->InventoryList();
        const auto key = std::ranges::find(items, InventoryItemType::SilverKey, [](auto& item) { return item.itemData.type; });
        if (key != items.end()) return &services.Ui->Get<InventoryPanel>().slots->Child(static_cast<int>(key - items.begin()));
    }
    }
    return nullptr;
}

// Who plays by keys has none for the menu: each of them folds it, where he is asked for that.
void TouchGuide::OnTick() {
    if (asked != Touch::Fold || Clock::timeScale == 0 || services.Ui->Holds(Act::Menu)) return;
    if (Input::AnyKeyPressed() && !Input::WasPressed("Escape")) services.Ui->Get<BottomMenu>().SwipeButtonOnOff();
}

void TouchGuide::OnLateTick() {
    const bool isFolded = services.Ui->IsMenuFolded;
    const bool isRising = !isFolded && Tweens::IsTweening(*services.Ui->Get<BottomMenu>().underPanelTransform);
    const Ref<Object> control = isFolded || isRising ? nullptr : Control();
    swipe->SetActive(isFolded && asked == Touch::Step);
    accent->ThisObject().SetActive(control && control->IsActive());
    if (!control) return;
    for (Object* above = control->Parent(); above; above = above->Parent())
        if (auto list = above->Find<ScrollView>()) list->Show(*control);  // a swipe would take it away from the hand
    const Rectangle place = RectTransform::Of(*control)->WorldRect();
    accent->SizeDelta(place.size + Vec2{2 * margin, 2 * margin});
    accent->ThisObject().Position(place.Centre());
}
