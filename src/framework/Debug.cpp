/*
 * Draws a debug line as a short-lived object with a stretched sprite, whose own component destroys
 * it when the time is over. Outside development builds nothing is created.
 */
#include "framework/Debug.h"

#include "engine/draw/SpriteRenderer.h"

namespace {

struct DebugLine : Component {
    Routine Vanish(float seconds) {
        co_await Seconds(seconds);
        co_await EndOfFrame;  // so that it is drawn at least once
        ThisObject().Destroy();
    }
};
COMPONENT(DebugLine);

constexpr float lineWidth = 0.03f;

}  // namespace

void Debug::DrawLine(Vec2 start, Vec2 end, Color color, float duration) {
    if (!isDebugBuild()) return;
    const Vec2 way = end - start;
    Object& line = Object::Make("DebugLine");
    // From (0, 0) to (4, 0) the object sits at (2, 0), 4 long and 0.03 thick, with an angle of 0.
    line.Position((start + end) / 2);
    line.Rotation(std::atan2(way.y, way.x) / degrees);
    auto& renderer = line.Add<SpriteRenderer>();
    renderer.sprite = "White";
    renderer.colour = color;
    renderer.drawSize = {way.Length(), lineWidth};
    auto& vanishing = line.Add<DebugLine>();
    vanishing.Start(vanishing.Vanish(duration));
}
