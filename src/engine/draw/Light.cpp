#include "engine/draw/Light.h"

#include <algorithm>

#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/draw/Batch.h"
#include "engine/draw/Pages.h"

COMPONENT(Light);

namespace {

std::vector<Light*> lights;  // that are on
Color darkness;
float depth = 0;
const AtStart reset(AtStart::ResetStatics, [] { lights.clear(), depth = 0; });

// Darkness and glow are soft, so a small picture of them is enough, made here and stretched over the view.
constexpr int columns = 72, rows = 128;
struct Texel { float open = 1, r = 0, g = 0, b = 0, a = 0; };  // how much darkness is left; the glow
Texel texels[rows][columns];

// How much of the darkness goes, and how much of the glow shows, at a part of the radius.
float Hole(float part) { return part < 0.45f ? 1 - part * 0.44f : 0.8f * (1 - part) / 0.55f; }
float Glow(float part) { return part < 0.5f ? 1 - part * 1.4f : 0.3f * (1 - part) / 0.5f; }
constexpr float glowRadius = 0.65f;  // of the hole's

void Add(const Light& light, const Rectangle& view) {
    const Object& object = light.ThisObject();
    const double time = Clock::time * 9 + static_cast<double>(object.Id() % 100);
    const float flicker = 1 + light.flicker * static_cast<float>(0.6 * std::sin(time) + 0.4 * std::sin(time * 2.3));
    const float radius = light.radius * std::abs(object.Scale().x) * flicker;
    if (radius <= 0) return;
    const Vec2 texel{view.size.x / columns, view.size.y / rows}, middle = object.Position() - view.min;
    const int left = std::max(0, static_cast<int>((middle.x - radius) / texel.x)),
              right = std::min(columns, static_cast<int>((middle.x + radius) / texel.x) + 1);
    const int low = std::max(0, static_cast<int>((middle.y - radius) / texel.y)),
              high = std::min(rows, static_cast<int>((middle.y + radius) / texel.y) + 1);
    for (int y = low; y < high; ++y)
        for (int x = left; x < right; ++x) {
            const float part =
                Distance(middle, {(static_cast<float>(x) + 0.5f) * texel.x, (static_cast<float>(y) + 0.5f) * texel.y}) /
                radius;
            if (part >= 1) continue;
            Texel& to = texels[y][x];
            to.open *= 1 - Hole(part) * std::min(1.0f, light.intensity);
            if (part >= glowRadius || light.glow <= 0) continue;
            // Light on light never gets brighter than white.
            const float glow = Glow(part / glowRadius) * light.glow * light.intensity;
            to.r += (1 - to.r) * light.colour.r * glow;
            to.g += (1 - to.g) * light.colour.g * glow;
            to.b += (1 - to.b) * light.colour.b * glow;
            to.a += (1 - to.a) * std::min({light.colour.r, light.colour.g, light.colour.b}) * glow;
        }
}

}  // namespace

void Light::OnEnabled() { lights.push_back(this); }
void Light::OnDisabled() { std::erase(lights, this); }

void Darkness::Set(Color colour, float newDepth) { darkness = colour, depth = newDepth; }
float Darkness::Depth() { return depth; }

void Darkness::Draw(const Rectangle& view) {
    static const int page = Pages::Add(columns, rows, Pages::Kind::Colours);
    std::fill_n(&texels[0][0], rows * columns, Texel());
    for (const Light* light : lights) Add(*light, view);

    static unsigned char pixels[rows][columns][4];
    auto byte = [](float part) { return static_cast<unsigned char>(std::min(1.0f, part) * 255 + 0.5f); };
    for (int y = 0; y < rows; ++y)
        for (int x = 0; x < columns; ++x) {
            const Texel& from = texels[y][x];
            const float dark = depth * from.open, seen = dark * (1 - from.a);
            unsigned char* to = pixels[y][x];
            to[0] = byte(darkness.r * seen + from.r), to[1] = byte(darkness.g * seen + from.g),
            to[2] = byte(darkness.b * seen + from.b);
            to[3] = byte(1 - (1 - dark) * (1 - from.a));
        }
    Pages::Write(page, 0, 0, columns, rows, pixels);
    const Vec2 min = view.min, max = view.Max();
    Batch::Quad(
        {{min, {0, 0}, white}, {{max.x, min.y}, {1, 0}, white}, {{min.x, max.y}, {0, 1}, white}, {max, {1, 1}, white}},
        page);
}
