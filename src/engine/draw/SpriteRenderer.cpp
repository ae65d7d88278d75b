#include "engine/draw/SpriteRenderer.h"

#include <algorithm>

#include "engine/draw/Batch.h"

COMPONENT(SpriteRenderer);

static Affine Flip(bool x, bool y) { return {{x ? -1.0f : 1.0f, 0}, {0, y ? -1.0f : 1.0f}, {}}; }

// The box around an area that lies somewhere in the world.
static Rectangle BoundsOf(const Affine& place, const Rectangle& area) {
    const Vec2 centre = place * area.Centre(), half = area.size / 2;
    const Vec2 reach{std::abs(place.x.x) * half.x + std::abs(place.y.x) * half.y,
                     std::abs(place.x.y) * half.x + std::abs(place.y.y) * half.y};
    return {centre - reach, reach * 2};
}

Rectangle SpriteRenderer::Bounds() const {
    const Sprite& shown = ShownSprite();
    if (!shown) return {};
    Rectangle area = shown->bounds;
    if (drawSize != Vec2{}) area = {-Times(shown->pivot, drawSize), drawSize};
    const bool isPosed = pose.offset != Vec2{} || pose.scale != Vec2{1, 1} || pose.rotation != 0 || !pose.parts.empty();
    if (isPosed) {  // turned, and with a weapon stretched out
        const float reach = area.size.Length() * std::max({1.0f, std::abs(pose.scale.x), std::abs(pose.scale.y)}) +
                            pose.offset.Length();
        area = {{-reach, -reach}, {reach * 2, reach * 2}};
    }
    return BoundsOf(ThisObject().ToWorld() * Flip(flipX, flipY), area);
}

Affine SpriteRenderer::Place() const {
    const Affine place = ThisObject().ToWorld();
    return flipX || flipY ? place * Flip(flipX, flipY) : place;
}

// Back to front: what it left in the air, its outline, itself.
void SpriteRenderer::Draw() {
    const Sprite& shown = ShownSprite();
    const Color tint = colour * pose.tint;
    if (!shown || tint.a <= 0) return;
    const Affine place = Place();
    if (drawSize != Vec2{}) {
        const Affine posed = place * Affine::Of(pose.offset, pose.rotation, pose.scale);
        const Rectangle area{-Times(shown->pivot, drawSize), drawSize};
        return shown->HasBorders() ? Batch::Picture(shown, posed, area, tint, material.get())
                                   : Batch::Repeat(shown, posed, area, tint, material.get());
    }

    for (const Echo& echo : echoes) {
        const float covers = echo.only.empty() ? 0.45f : 0.9f;
        DrawPose(echo.place.value_or(place), echo.pose, echo.colour.WithAlpha(echo.alpha * tint.a),
                 echo.colour.WithAlpha(covers), material.get(), echo.only);
    }
    if (outline.a > 0) {
        constexpr float width = 0.06f;  // units
        for (int turn = 0; turn < 360; turn += 30) {
            Affine aside = place;
            aside.origin += Turned({width, 0}, static_cast<float>(turn));
            DrawPose(aside, pose, white.WithAlpha(tint.a * outline.a), outline.WithAlpha(1), nullptr);
        }
    }
    const Color plus = shown->isMissing ? Color{1, 0, 1, 1} : white.WithAlpha(pose.flash);
    DrawPose(place, pose, tint, plus, material.get());
}

void SpriteRenderer::DrawPose(Affine place, const Pose& posed, Color times, Color plus, const Material* with,
                              std::string_view only) const {
    const Sprite& shown = posed.sprite ? posed.sprite : sprite;
    if (!shown) return;
    place = place * Affine::Of(posed.offset, posed.rotation, posed.scale);
    const Vec2 size = shown->size;
    Batch::Paint(times, plus, with, place * Affine{{size.x, 0}, {0, size.y}, -Times(size, shown->pivot)});
    for (const SpritePart& part : shown->parts) {
        if (!only.empty() && part.name != only) continue;
        auto moved = std::ranges::find(posed.parts, part.name, &Pose::Part::name);
        if (moved == posed.parts.end()) Batch::Part(place, part);
        else
            Batch::Part(place * Affine::Of(part.hinge + moved->offset, moved->rotation, {moved->scale, moved->scale}) *
                            Affine::Of(-part.hinge, 0, {1, 1}),
                        part);
    }
}
