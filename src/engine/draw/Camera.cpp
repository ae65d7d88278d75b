#include "engine/draw/Camera.h"

#include <algorithm>

#include "engine/Engine.h"
#include "engine/Layers.h"
#include "engine/draw/Batch.h"
#include "engine/draw/Light.h"
#include "engine/draw/Screen.h"
#include "engine/draw/SpriteRenderer.h"

COMPONENT(Camera);

namespace {

std::vector<Camera*> cameras;  // that are on
const AtStart reset(AtStart::ResetStatics, [] { cameras.clear(); });

bool Meet(const Rectangle& a, const Rectangle& b) {
    return a.min.x < b.Max().x && b.min.x < a.Max().x && a.min.y < b.Max().y && b.min.y < a.Max().y;
}

}  // namespace

void Camera::OnEnabled() { cameras.push_back(this); }
void Camera::OnDisabled() {
    std::erase(cameras, this);
    if (isLight) Darkness::Set(black, 0);
}

Ref<Camera> Camera::Main() {
    auto found = std::ranges::find_if(cameras, [](Camera* camera) { return camera->ThisObject().tag == "MainCamera"; });
    return found == cameras.end() ? nullptr : *found;
}

Rectangle Camera::Viewport() const {
    const Vec2 window{static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
    return {Times(viewportMin, window), Times(viewportSize, window)};
}

Affine Camera::ToPixels() const {
    const Rectangle area = Viewport();
    const float scale = std::min(area.size.y, leastAspect > 0 ? area.size.x / leastAspect : area.size.y) / (2 * size);
    const Affine toCamera = Affine::Of(ThisObject().Position(), ThisObject().Rotation(), {1, 1}).Inverse();
    return Affine{{scale, 0}, {0, scale}, area.Centre()} * toCamera;
}

Vec2 Camera::ToScreen(Vec2 world) const { return ToPixels() * world; }
Vec2 Camera::ToWorld(Vec2 screen) const { return ToPixels().Inverse() * screen; }

Rectangle Camera::Sees() const {
    const Rectangle area = Viewport();
    const Affine toWorld = ToPixels().Inverse();
    const Vec2 half = area.size / 2, reach{std::abs(toWorld.x.x) * half.x + std::abs(toWorld.y.x) * half.y,
                                           std::abs(toWorld.x.y) * half.x + std::abs(toWorld.y.y) * half.y};
    return {toWorld * area.Centre() - reach, reach * 2};
}

std::uint32_t Camera::Mask() const {
    std::uint32_t mask = 0;
    for (const std::string& name : layers)
        if (int layer = Layers::Number(name); layer >= 0) mask |= 1u << layer;
    const int interface = Layers::Number("UI");
    return !layers.empty() ? mask : interface < 0 ? ~0u : ~(1u << interface);
}

void Camera::Draw() const {
    Batch::Clip(Viewport());
    if (clears) Batch::Clear(background);
    Batch::View(ToPixels());
    const Rectangle sees = Sees();
    const std::uint32_t mask = Mask();
    const std::vector<Renderer::Shown>& shown = Renderer::InOrder();
    auto draw = [&](std::uint32_t wanted) {
        for (auto [key, renderer] : shown)
            if (wanted >> renderer->ThisObject().layer & 1 && Meet(renderer->Bounds(), sees)) renderer->Draw();
    };
    if (Darkness::Depth() <= 0 || Main() != this) return draw(mask);
    const int over = Layers::Number("Eye");
    const std::uint32_t overMask = over < 0 ? 0 : mask & 1u << over;
    draw(mask & ~overMask);
    Darkness::Draw(sees);
    if (overMask) draw(overMask);
}

void Camera::DrawAll() {
    std::ranges::sort(cameras, {}, [](Camera* camera) { return std::pair(camera->depth, camera->Id()); });
    for (Camera* camera : cameras)
        if (camera->isLight) Darkness::Set(camera->background.WithAlpha(1), camera->background.a);
    for (Camera* camera : cameras)
        if (!camera->isLight) camera->Draw();
}
