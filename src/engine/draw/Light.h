#pragma once

#include "engine/Component.h"

// Darkness lies over the world; each light is a soft hole in it, with a glow of its own colour.
class Light : public Component {
public:
    FIELD(float, radius, 3);       // units, times the object's scale
    FIELD(Color, colour, white);
    FIELD(float, intensity, 1);
    FIELD(float, glow, 0.2f);      // how strongly its colour lies over what it lights
    FIELD(float, flicker, 0);      // share of the radius

    void OnEnabled() override;
    void OnDisabled() override;
};

// What a camera with isLight brings, or, without one, what was set here.
class Darkness {
public:
    static void Set(Color colour, float depth);  // depth 0: none, 1: black night
    static float Depth();
    static void Draw(const Rectangle& view);     // over what the running camera has drawn
};
