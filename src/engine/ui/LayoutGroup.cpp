#include <algorithm>

#include "engine/ui/Controls.h"

COMPONENT(LayoutGroup);

namespace {

// 0 for the start (left, top), 0.5 for the middle, 1 for the end.
Vec2 ShareOf(TextAlign align) {
    using enum TextAlign;
    const float x = align == Left || align == TopLeft || align == BottomLeft ? 0 : align == Right || align == TopRight || align == BottomRight ? 1 : 0.5f;
    const float y = align == TopLeft || align == Top || align == TopRight ? 0 : align == Left || align == Centre || align == Right ? 0.5f : 1;
    return {x, y};
}

}  // namespace

float LayoutGroup::HeightApart() const {
    float hanging = top, standing = bottom;
    for (Object* child : ThisObject().Children()) {
        auto rect = child->ActiveSelf() ? RectTransform::Of(*child) : nullptr;
        if (!rect || rect->anchorMin.y != rect->anchorMax.y) continue;
        Interface::Settle(*child);
        const float lower = rect->AnchoredPosition().y - rect->size.y * rect->pivot.y;  // its lower edge, from its anchor
        if (rect->anchorMin.y == 1) hanging = std::max(hanging, -lower);
        if (rect->anchorMin.y == 0) standing = std::max(standing, lower + rect->size.y);
    }
    return hanging + gap + standing;
}

void LayoutGroup::Arrange() {
    auto own = RectTransform::Of(ThisObject());
    if (!own) return;
    if (flow == "Apart") return void(own->size.y = HeightApart());
    const bool isRow = flow == "Row", isGrid = flow == "Grid";
    const Vec2 padding{left + right, top + bottom};

    // The children's sizes, first of those that depend on what is in them.
    Vec2 total, box;
    int count = 0;
    for (Object* child : ThisObject().Children()) {
        auto rect = child->ActiveSelf() ? RectTransform::Of(*child) : nullptr;
        if (!rect) continue;
        Interface::Settle(*child);
        const Vec2 size = rect->Rect().size;
        if (!count) box = size;
        const float between = count++ ? gap : 0;
        if (isRow) total = {total.x + size.x + between, std::max(total.y, size.y)};
        else total = {std::max(total.x, size.x), total.y + size.y + between};
    }

    int across = 1;
    if (isGrid && count) {
        if (cell.x > 0) box = cell;
        const float width = own->Rect().size.x - padding.x;
        across = columns > 0 ? columns : std::max(1, static_cast<int>((width + gap + 0.01f) / (box.x + gap)));
        const int rows = (count + across - 1) / across;
        total = {static_cast<float>(std::min(count, across)) * (box.x + gap) - gap, static_cast<float>(rows) * (box.y + gap) - gap};
    }
    if (isRow ? fits : fitsAcross) own->size.x = total.x + padding.x;
    if (isRow ? fitsAcross : fits) own->size.y = total.y + padding.y;

    // From the upper left corner, y downwards.
    const Vec2 inner = own->Rect().size - padding, share = ShareOf(align);
    const Vec2 start = Vec2{left, top} + Times(inner - total, share);
    Vec2 next = start;
    int index = 0;
    for (Object* child : ThisObject().Children()) {
        auto rect = child->ActiveSelf() ? RectTransform::Of(*child) : nullptr;
        if (!rect) continue;
        const Vec2 size = rect->Rect().size;
        Vec2 corner = next;
        if (isGrid) {
            const Vec2 place{static_cast<float>(index % across), static_cast<float>(index / across)};
            corner = start + Times(place, box + Vec2{gap, gap}) + (box - size) / 2;
        } else if (isRow) {
            corner.y = top + (inner.y - size.y) * share.y;
            next.x += size.x + gap;
        } else {
            corner.x = left + (inner.x - size.x) * share.x;
            next.y += size.y + gap;
        }
        ++index;
        rect->Slot(corner, size, isGrid ? RectTransform::Both : isRow ? RectTransform::Across : RectTransform::Down);
    }
}
