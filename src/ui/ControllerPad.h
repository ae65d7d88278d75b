#pragma once

#include "data/MapTypes.h"
#include "framework/Managers.h"
#include "ui/Panel.h"

// The four buttons that steer the hero, in the layout that the player chose. It is there twice: in the menu, and over the
// room while the menu is folded. Holding the button beside the middle pad makes it small or large.
class ControllerPad : public Panel {
public:
    void OnCreated() override;
    void OnDisabled() override;
    void Refresh() override { UpdateControllerVisibility(); }

    void UpdateControllerVisibility();  // by the player's settings
    void Steer(Direction way);
    Ref<Object> ButtonNear(Vec2 screen) const;  // the nearest, for a tap on the pad or right beside it; none elsewhere
    void OneHandSwap();                 // to the other hand
    void OneHandSizeChange();           // to the next size
    OPERATIONS(Steer, OneHandSwap, OneHandSizeChange);
    Ref<Button> GetSwipeButton(const std::string& buttonName) const;  // for a guide that points at it

    FIELD(bool, isExternal, false);     // the one over the room
    FIELD(Ref<Object>, controllerCenter);
    FIELD(Ref<Object>, controllerCenterMini);
    FIELD(std::vector<Ref<Object>>, controllerLeft);   // by size, the largest first
    FIELD(std::vector<Ref<Object>>, controllerRight);
    FIELD(Ref<Object>, controllerLeftButton);          // what a one-hand pad leaves free: swap and size
    FIELD(Ref<Object>, controllerRightButton);
    FIELD(std::vector<Ref<Text>>, ratioTexts);
    FIELD(Ref<PointerEvents>, Change);
    FIELD(Ref<Image>, changeIndicator);

private:
    bool CanSteer() const;
    void BeginChange();
    void EndChange(bool counts);
};
