#pragma once

#include "framework/Managers.h"

// Puts the scene's round curtain around the hero, before it closes or opens.
class ScreenTransitionFollow : public Component {
public:
    void PositionSetting();
    OPERATIONS(PositionSetting);

    FIELD(Vec2, offset, Vec2{0, 0});  // units, from the hero's cell
};
