#include "engine/draw/Light.h"

#include <algorithm>

#include "engine/Checksum.h"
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

// Darkness and glow are soft, so a small picture of them is enough, made here and stretched over the view. The processor
// reckons with four neighbours at once.
using Four = float __attribute__((vector_size(16)));
constexpr int columns = 36, rows = 64;
struct Texels { Four open, r, g, b, a; };  // how much darkness is left; the glow
Texels texels[rows][columns / 4];

Four Least(Four a, Four b) { return a < b ? a : b; }
Four Most(Four a, Four b) { return a > b ? a : b; }

// How much of the darkness goes, and how much of the glow shows, at a part of the radius: two slopes each.
Four Hole(Four part) { return Most(Four(), Least(1 - part * 0.44f, (1 - part) * (0.8f / 0.55f))); }
Four Glow(Four part) { return Most(Four(), Most(1 - part * 1.4f, (1 - part) * 0.6f)); }
constexpr float glowRadius = 0.65f;  // of the hole's

double FlickerTime() { return std::floor(Clock::time * 30) / 30; }  // in steps that nobody sees, so that not each picture reckons anew

Checksum SumOf(const Rectangle& view) {
    Checksum sum;
    sum << view << darkness << depth;
    for (const Light* light : lights) {
        const Object& object = light->ThisObject();
        sum << object.Id() << object.Position() << object.Scale() << light->radius << light->intensity << light->glow << light->colour;
        if (light->flicker > 0) sum << light->flicker << FlickerTime();
    }
    return sum;
}

void Add(const Light& light, const Rectangle& view) {
    const Object& object = light.ThisObject();
    const double time = FlickerTime() * 9 + static_cast<double>(object.Id() % 100);
    const float flicker = 1 + light.flicker * static_cast<float>(0.6 * std::sin(time) + 0.4 * std::sin(time * 2.3));
    const float radius = light.radius * std::abs(object.Scale().x) * flicker;
    if (radius <= 0) return;
    const Vec2 texel{view.size.x / columns / radius, view.size.y / rows / radius}, middle = (object.Position() - view.min) / radius;
    const int left = std::max(0, static_cast<int>((middle.x - 1) / texel.x) / 4),
              right = std::min(columns, static_cast<int>((middle.x + 1) / texel.x) + 1);
    const int low = std::max(0, static_cast<int>((middle.y - 1) / texel.y)),
              high = std::min(rows, static_cast<int>((middle.y + 1) / texel.y) + 1);
    const float strength = std::min(1.0f, light.intensity), shine = std::max(0.0f, light.glow * light.intensity);
    const Color colour = light.colour * Color{shine, shine, shine, 1};
    const float pale = std::min({colour.r, colour.g, colour.b});
    for (int y = low; y < high; ++y) {
        const float up = (static_cast<float>(y) + 0.5f) * texel.y - middle.y;
        for (int x = left; x * 4 < right; ++x) {
            const Four across = (Four{0.5f, 1.5f, 2.5f, 3.5f} + static_cast<float>(x * 4)) * texel.x - middle.x;
            const Four part = __builtin_elementwise_sqrt(across * across + up * up);
            Texels& to = texels[y][x];
            to.open *= 1 - Hole(part) * strength;
            // Light on light never gets brighter than white.
            const Four glow = Glow(part * (1 / glowRadius));
            to.r += (1 - to.r) * colour.r * glow;
            to.g += (1 - to.g) * colour.g * glow;
            to.b += (1 - to.b) * colour.b * glow;
            to.a += (1 - to.a) * pale * glow;
        }
    }
}

}  // namespace

void Light::OnEnabled() { lights.push_back(this); }
void Light::OnDisabled() { std::erase(lights, this); }

void Darkness::Set(Color colour, float newDepth) { darkness = colour, depth = newDepth; }
float Darkness::Depth() { return depth; }

static void Reckon(const Rectangle& view, int page) {
    std::fill_n(&texels[0][0], rows * columns / 4, Texels{Four() + 1, {}, {}, {}, {}});
    for (const Light* light : lights) Add(*light, view);

    using Pixels = int __attribute__((vector_size(16)));
    static Pixels pixels[rows][columns / 4];
    auto byte = [](Four part) { return __builtin_convertvector(Least(part, Four() + 1) * 255 + 0.5f, Pixels); };
    for (int y = 0; y < rows; ++y)
        for (int x = 0; x < columns / 4; ++x) {
            const Texels& from = texels[y][x];
            const Four seen = depth * from.open * (1 - from.a);
            pixels[y][x] = byte(darkness.r * seen + from.r) | byte(darkness.g * seen + from.g) << 8 |
                           byte(darkness.b * seen + from.b) << 16 | byte(seen + from.a) << 24;
        }
    Pages::Write(page, 0, 0, columns, rows, pixels);
}

// Bars lie on the sides of a wide window, and the few columns must not be spent below them.
static Rectangle WithoutBars(const Rectangle& view) {
    const float across = std::min(view.size.x, view.size.y * columns / rows);
    return {{view.Centre().x - across / 2, view.min.y}, {across, view.size.y}};
}

void Darkness::Draw(const Rectangle& whole) {
    const Rectangle view = WithoutBars(whole);
    static const int page = Pages::Add(columns, rows, Pages::Kind::Colours);
    static Checksum reckoned;
    const Checksum sum = SumOf(view);
    if (!Pages::IsMade(page) || reckoned != sum) Reckon(view, page);
    reckoned = sum;
    const Vec2 min = view.min, max = view.Max();
    Batch::Quad(
        {{min, {0, 0}, white}, {{max.x, min.y}, {1, 0}, white}, {{min.x, max.y}, {0, 1}, white}, {max, {1, 1}, white}},
        page);
}
