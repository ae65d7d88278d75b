#include <algorithm>

#include "engine/draw/Batch.h"
#include "engine/ui/Canvas.h"

COMPONENT(Image);

void Image::Draw(const Affine& place, const Rectangle& rect, Color tint) {
    if (!sprite) return;
    Rectangle into = rect;
    if (preserveAspect) {
        const Vec2 own = sprite.Size();
        const float scale = std::min(rect.size.x / std::max(own.x, 1e-3f), rect.size.y / std::max(own.y, 1e-3f));
        into = {rect.Centre() - own * (scale / 2), own * scale};
    }
    using Fill = Batch::Fill;
    const Fill::Kind kind = fill.empty() ? Fill::Whole : fill == "Horizontal" ? Fill::Horizontal : fill == "Vertical" ? Fill::Vertical : Fill::Radial;
    Batch::Picture(sprite, place, into, colour * tint, material.get(), {kind, fillAmount, fillFromEnd});
}

void Image::Sum(Checksum& sum, const Rectangle&) const {
    if (!sprite) return;
    sum << sprite << sprite->parts[0].source << colour << preserveAspect << fillAmount << fillFromEnd << (fill.empty() ? '-' : fill[0]);
    if (!material) return;
    sum << material.get();
    for (const Material::Setting& setting : material->settings) sum << setting.value;
}
