#include "engine/ui/Canvas.h"

COMPONENT(RectTransform);

template <class T>
static T* Exactly(const Object& object) {
    for (auto& component : object.Components())
        if (&component->Class() == ComponentClass::of<T>) return static_cast<T*>(component.get());
    return nullptr;
}
RectTransform* RectTransform::Of(const Object& object) { return Exactly<RectTransform>(object); }

RectTransform* RectTransform::Above() const {
    const Object* parent = ThisObject().Parent();
    return parent ? Of(*parent) : nullptr;
}

Rectangle RectTransform::Rect() const {
    const auto above = anchorMin != anchorMax || size == Vec2{} ? Above() : nullptr;
    if (!above) return RectIn(nullptr);
    const Rectangle outer = above->Rect();
    return RectIn(&outer);
}

Rectangle RectTransform::RectIn(const Rectangle* outer) const {
    Vec2 whole = size;
    if (outer) whole += Times(outer->size, anchorMax - anchorMin);
    else if (size == Vec2{})
        if (auto canvas = Exactly<Canvas>(ThisObject())) whole = canvas->Size();
    return {-Times(whole, pivot), whole};
}

void RectTransform::Place() const {
    const auto above = Above();
    if (!above) return PlaceIn(nullptr);
    const Rectangle outer = above->Rect();
    PlaceIn(&outer);
}

void RectTransform::PlaceIn(const Rectangle* outer) const {
    Object& object = ThisObject();
    const Vec2 anchor = outer ? outer->min + Times(outer->size, anchorMin + Times(anchorMax - anchorMin, pivot)) : Vec2{};
    const bool isHere = object.Parent() == last.parent, hasMoved = last.isKnown && object.LocalPosition() != last.place;
    if (hasMoved) at = object.LocalPosition() - (isHere ? last.anchor : anchor);
    const bool stays = last.isKnown && (hasMoved ? !isHere || last.anchor == anchor : isHere && last.anchor == anchor && last.at == at);
    if (!stays) object.LocalPosition(anchor + at);
    last = {anchor, at, object.LocalPosition(), object.Parent(), true};
}

void RectTransform::PutAt(Vec2 point) {
    Place();
    ThisObject().LocalPosition(point);
    Place();
}

void RectTransform::Slot(Vec2 corner, Vec2 wholeSize, Flow flow) {
    const bool keepsX = flow == Down && anchorMin.x != anchorMax.x, keepsY = flow == Across && anchorMin.y != anchorMax.y;
    const Vec2 wanted{keepsX ? 0 : corner.x + wholeSize.x * pivot.x, keepsY ? 0 : -corner.y - wholeSize.y * (1 - pivot.y)};
    if (slot == wanted) return;
    slot = wanted;
    if (!keepsX) anchorMin.x = anchorMax.x = 0, size.x = wholeSize.x, at.x = wanted.x;
    if (!keepsY) anchorMin.y = anchorMax.y = 1, size.y = wholeSize.y, at.y = wanted.y;
}

void RectTransform::OnCreated() { Place(); }

Vec2 RectTransform::AnchoredPosition() const {
    Place();
    return at;
}
void RectTransform::AnchoredPosition(Vec2 position) {
    Place();
    at = position;
    Place();
}
void RectTransform::SizeDelta(Vec2 value) { size = value; }

void RectTransform::Anchors(Vec2 min, Vec2 max) {
    Place();
    anchorMin = min, anchorMax = max;
    Place();
}

Rectangle BoxAround(const Rectangle& area, const Affine& place) {
    const Vec2 right = place.Direction({area.size.x, 0}), up = place.Direction({0, area.size.y}), corner = place * area.min;
    const Vec2 min{std::min(right.x, 0.0f) + std::min(up.x, 0.0f), std::min(right.y, 0.0f) + std::min(up.y, 0.0f)};
    return {corner + min, {std::abs(right.x) + std::abs(up.x), std::abs(right.y) + std::abs(up.y)}};
}

Rectangle RectTransform::WorldRect() const {
    for (const RectTransform* rect = this; rect; rect = rect->Above()) rect->Place();
    return BoxAround(Rect(), ThisObject().ToWorld());
}

bool RectTransform::Contains(Vec2 canvasPoint) const {
    for (const RectTransform* rect = this; rect; rect = rect->Above()) rect->Place();
    return Rect().Contains(ThisObject().ToLocal(canvasPoint));
}
