#include "ui/SafeArea.h"

#include "engine/draw/Screen.h"

COMPONENT(SafeArea);

void SafeArea::RefreshSafeArea() {
    auto panel = Beside<RectTransform>();
    auto canvas = Canvas::Of(ThisObject());
    const Vec2 screen{static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
    if (!panel || !canvas || screen.x < 1 || screen.y < 1) return;

    const Rectangle safe = Screen::SafeArea();
    const float bottom = under ? safe.min.y : 0, top = upper ? safe.Max().y : screen.y;
    const Rectangle area = upper || under ? Rectangle{{safe.min.x, bottom}, {safe.size.x, top - bottom}} : Rectangle{{}, screen};
    if (screen == lastScreen && area == lastSafeArea) return;
    lastScreen = screen, lastSafeArea = area;

    const Rectangle whole = canvas->Area();  // a wide window has bars beside it
    auto share = [&](Vec2 point) {
        return Vec2{std::clamp((point.x - whole.min.x) / whole.size.x, 0.0f, 1.0f), std::clamp((point.y - whole.min.y) / whole.size.y, 0.0f, 1.0f)};
    };
    panel->Anchors(share(area.min), share(area.Max()));
}
