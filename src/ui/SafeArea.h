#pragma once

#include "engine/ui/RectTransform.h"

// Keeps a panel off the notches and round corners of the screen, at its upper edge, its lower one, or both.
class SafeArea : public Component {
public:
    FIELD(bool, upper, true);
    FIELD(bool, under, true);

    void OnCreated() override;
    void OnLateTick() override;
    void RefreshSafeArea();

private:
    Ref<RectTransform> panel;
    Rectangle lastSafeArea;  // as it was last applied, with the screen's size then
    Vec2 lastScreen{-1, -1};
};
