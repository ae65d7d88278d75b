#pragma once

#include "engine/ui/Canvas.h"

// Keeps a panel that fills the canvas out of notches and round corners, at its top, its bottom, or both.
class SafeArea : public Component {
public:
    FIELD(bool, upper, true);
    FIELD(bool, under, true);

    void OnCreated() override { RefreshSafeArea(); }
    void OnLateTick() override { RefreshSafeArea(); }
    void RefreshSafeArea();

private:
    Rectangle lastSafeArea;
    Vec2 lastScreen{-1, -1};
};
