#pragma once

#include <cstdint>

#include "engine/Component.h"
#include "engine/Layers.h"

// Shows the world: `size` is half the height it sees, in units. Several may draw, in the order of `depth`.
class Camera : public Component {
public:
    FIELD(float, size, 8);
    FIELD(float, leastAspect, 0);                  // width : height; a narrower window sees more above and below instead
    FIELD(int, depth, 0);
    FIELD(Color, background, black);
    FIELD(bool, clears, true);                     // fills its part of the window with the background first
    FIELD(Vec2, viewportMin, Vec2{0, 0});          // part of the window, 0 to 1
    FIELD(Vec2, viewportSize, Vec2{1, 1});
    FIELD(std::vector<KnownName<&Layers::Has>>, layers, {});   // what it sees; empty: all but "UI"
    // Brings the night: its background, as opaque as it is, lies over what the main camera shows, with a soft hole
    // around each Light. It shows nothing else.
    FIELD(bool, isLight, false);

    static Ref<Camera> Main();                     // tagged "MainCamera"
    Vec2 ToScreen(Vec2 world) const;               // window pixels, from the lower left
    Vec2 ToWorld(Vec2 screen) const;
    Rectangle Sees() const;                        // in the world
    bool SeesLayer(int layer) const { return Mask() >> layer & 1; }

    void OnEnabled() override;
    void OnDisabled() override;
    static void DrawAll();

private:
    std::uint32_t Mask() const;                    // of the layers it sees
    Rectangle Viewport() const;                    // window pixels
    Affine ToPixels() const;
    void Draw() const;
};
