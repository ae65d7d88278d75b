#include "engine/ui/Canvas.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/Hooks.h"
#include "engine/draw/Screen.h"

COMPONENT(Canvas);
COMPONENT(CanvasGroup);

namespace {

std::vector<Canvas*> canvases;  // enabled ones, back to front

const AtStart reset(AtStart::ResetStatics, [] { canvases.clear(); });

// The place in the whole tree, from the root down.
std::vector<int> PathOf(const Object& object) {
    std::vector<int> path;
    const Object* root = &object;
    for (; root->Parent(); root = root->Parent()) path.push_back(root->SiblingIndex());
    path.push_back(static_cast<int>(std::ranges::find(Hooks::Roots(), root) - Hooks::Roots().begin()));
    std::ranges::reverse(path);
    return path;
}

void Sort() {
    std::ranges::sort(canvases, {}, [](Canvas* canvas) { return std::pair(canvas->order, PathOf(canvas->ThisObject())); });
}

}  // namespace

const std::vector<Canvas*>& Canvas::InOrder() {
    if (!std::ranges::is_sorted(canvases, {}, &Canvas::order)) Sort();
    return canvases;
}

void Canvas::OnEnabled() {
    canvases.push_back(this);
    Sort();
}
void Canvas::OnDisabled() { std::erase(canvases, this); }

Canvas* Canvas::Of(const Object& element) {
    Canvas* found = nullptr;
    for (const Object* object = &element; object; object = object->Parent())
        if (auto canvas = object->Find<Canvas>()) found = &*canvas;
    return found;
}

float Canvas::Scale() const {
    return std::min(static_cast<float>(Screen::Width()) / width, static_cast<float>(Screen::Height()) / leastHeight);
}

// The part of the window between the bars.
static Rectangle Between(float across) {
    const Vec2 window{static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
    return {{(window.x - across) / 2, 0}, {across, window.y}};
}

Rectangle Canvas::Whole() const {
    const Rectangle all = Between(width * Scale());
    return {ToCanvas(all.min), all.size / Scale()};
}

Rectangle Canvas::Area() const {
    const Rectangle area = Between(width * Scale());
    if (!inSafeArea) return area;
    const Rectangle safe = Screen::SafeArea();
    const Vec2 min{std::max(area.min.x, safe.min.x), std::max(area.min.y, safe.min.y)};
    const Vec2 max{std::min(area.Max().x, safe.Max().x), std::min(area.Max().y, safe.Max().y)};
    return {min, max - min};
}

Vec2 Canvas::Size() const { return Area().size / Scale(); }
Vec2 Canvas::ToCanvas(Vec2 screen) const { return (screen - Area().Centre()) / Scale(); }
Vec2 Canvas::ToScreen(Vec2 canvas) const { return canvas * Scale() + Area().Centre(); }
