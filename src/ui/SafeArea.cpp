#include "ui/SafeArea.h"

#include "engine/draw/Screen.h"
#include "engine/ui/Canvas.h"

COMPONENT(SafeArea);

void SafeArea::OnCreated() {
    panel = Beside<RectTransform>();
    RefreshSafeArea();
}

void SafeArea::OnLateTick() { RefreshSafeArea(); }

void SafeArea::RefreshSafeArea() {
    const Vec2 screen{static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
    if (!panel || screen.x < 1 || screen.y < 1) return;

    const Rectangle safe = Screen::SafeArea();
    const float top = upper ? safe.Max().y : screen.y, bottom = under ? safe.min.y : 0;
    const bool isCut = upper || under;
    const Rectangle area{{isCut ? safe.min.x : 0, bottom}, {isCut ? safe.size.x : screen.x, top - bottom}};
    if (screen == lastScreen && area == lastSafeArea) return;
    lastScreen = screen;
    lastSafeArea = area;

    // In shares of the canvas, which leaves bars beside it in a wide window.
    const Canvas* canvas = Canvas::Of(ThisObject());
    const Rectangle whole = canvas ? canvas->Area() : Rectangle{{}, screen};
    const float left = std::max(area.min.x, whole.min.x), right = std::min(area.Max().x, whole.Max().x);
    panel->Anchors({(left - whole.min.x) / whole.size.x, area.min.y / screen.y}, {(right - whole.min.x) / whole.size.x, area.Max().y / screen.y});
}
