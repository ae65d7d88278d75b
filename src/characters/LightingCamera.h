#pragma once

#include "engine/Component.h"

// Lays darkness over what the main camera shows. Lights are holes in it.
class LightingCamera : public Component {
public:
    void OnEnabled() override;
    void OnDisabled() override;

    FIELD(Color, darkness, (Color{0.06f, 0.04f, 0.12f, 1}));
    FIELD(float, depth, 0.6f);  // 0 to 1, where no light falls
};
