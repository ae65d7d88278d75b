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

void SpriteRenderer::Draw() {
    const Sprite& shown = ShownSprite();
    const Color tint = colour * pose.tint;
    if (!shown || tint.a <= 0) return;
    Affine place = ThisObject().ToWorld();
    if (flipX || flipY) place = place * Flip(flipX, flipY);
    place = place * Affine::Of(pose.offset, pose.rotation, pose.scale);

    if (drawSize != Vec2{}) {
        const Rectangle area{-Times(shown->pivot, drawSize), drawSize};
        return shown->HasBorders() ? Batch::Picture(shown, place, area, tint, material.get())
                                   : Batch::Repeat(shown, place, area, tint, material.get());
    }

    auto drawParts = [&](const Affine& at) {
        for (const SpritePart& part : shown->parts) {
            auto moved = std::ranges::find(pose.parts, part.name, &Pose::Part::name);
            if (moved == pose.parts.end()) Batch::Part(at, part);
            else
                Batch::Part(at * Affine::Of(part.hinge + moved->offset, moved->rotation, {1, 1}) *
                                Affine::Of(-part.hinge, 0, {1, 1}),
                            part);
        }
    };
    const Vec2 size = shown->size;
    const Affine box = place * Affine{{size.x, 0}, {0, size.y}, -Times(size, shown->pivot)};
    if (outline.a > 0) {
        constexpr float width = 0.06f;
        Batch::Paint(white.WithAlpha(tint.a * outline.a), outline.WithAlpha(1), nullptr, box);
        for (int turn = 0; turn < 360; turn += 30) {
            Affine aside = place;
            aside.origin += Turned({width, 0}, static_cast<float>(turn));
            drawParts(aside);
        }
    }
    const Color plus = shown->isMissing ? Color{1, 0, 1, 1} : white.WithAlpha(pose.flash);
    Batch::Paint(tint, plus, material.get(), box);
    drawParts(place);
}
