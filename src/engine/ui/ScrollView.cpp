#include <algorithm>

#include "engine/Clock.h"
#include "engine/Input.h"
#include "engine/ui/Controls.h"

COMPONENT(ScrollView);
COMPONENT(Mask);

namespace {

constexpr float slowing = 0.05f;  // share of the speed that is left after a second
constexpr float pullBack = 12;    // share of the way back to the edge, a second
constexpr float give = 0.4f;      // of the finger's way, beyond the edge
constexpr float stillSpeed = 2;   // units a second
constexpr float aimSpeed = 20;    // units a second, up to which a tap hits what it was aimed at
constexpr float evening = 0.025f; // s, over which the finger's speed is evened out, since fingers tremble
constexpr float rest = 0.1f;      // s without a movement, then the finger holds it; not each frame hears of one that moves
constexpr float notch = 12;       // units for one of the wheel
constexpr float barelyMore = 4;   // units that need no sign

RectTransform* ContentOf(const Object& view) { return view.ChildCount() ? RectTransform::Of(view.Child(0)) : nullptr; }
Ref<ScrollView> ListAround(const Object& view) { return view.Parent() ? view.Parent()->FindAbove<ScrollView>() : nullptr; }

// One axis of a list that nobody holds: it runs out, and comes back from beyond its edges.
void Glide(float& offset, float& speed, float range, float seconds) {
    const float inside = std::clamp(offset, 0.0f, range);
    if (offset != inside) {
        speed = 0;
        offset = Lerp(offset, inside, std::min(1.0f, pullBack * seconds));
        if (std::abs(offset - inside) < 0.05f) offset = inside;
    } else if (speed != 0) {
        offset += speed * seconds;
        speed *= std::pow(slowing, seconds);
        if (std::abs(speed) < stillSpeed) speed = 0;
    }
}

float Held(float offset, float range) {
    if (offset < 0) return offset * give;
    return offset > range ? range + (offset - range) * give : offset;
}

// Where the finger that holds it there would be without an edge.
float Free(float offset, float range) {
    if (offset < 0) return offset / give;
    return offset > range ? range + (offset - range) / give : offset;
}

}  // namespace

Vec2 ScrollView::Range() const {
    auto content = ContentOf(ThisObject());
    auto own = Beside<RectTransform>();
    if (!content || !own) return {};
    Interface::Settle(content->ThisObject());
    const Vec2 more = content->Rect().size - own->Rect().size;
    return {horizontal ? std::max(0.0f, more.x) : 0, vertical ? std::max(0.0f, more.y) : 0};
}

void ScrollView::Offset(Vec2 newOffset) {
    const Vec2 range = Range();
    offset = {std::clamp(newOffset.x, 0.0f, range.x), std::clamp(newOffset.y, 0.0f, range.y)};
    velocity = {};
    Place();
}

// The content's upper left corner lies in the view's, moved by the offset. Only where it doesn't scroll it stays as it was put.
void ScrollView::Place() {
    auto content = ContentOf(ThisObject());
    auto own = Beside<RectTransform>();
    if (!content || !own) return;
    const Rectangle outer = own->Rect(), inner = content->Rect();
    content->Place();
    Vec2 point = content->ThisObject().LocalPosition();
    if (horizontal) point.x = outer.min.x - offset.x - inner.min.x;
    if (vertical) point.y = outer.Max().y + offset.y - inner.Max().y;
    content->PutAt(point);
    if (ThisObject().ChildCount() > 1) ThisObject().Child(1).SetActive(offset.y < Range().y - barelyMore);
}

void ScrollView::Show(Object& element) {
    auto rect = RectTransform::Of(element);
    auto own = Beside<RectTransform>();
    if (!rect || !own) return;
    const Rectangle seen = own->WorldRect(), wanted = rect->WorldRect();
    Vec2 move;
    if (wanted.min.y < seen.min.y) move.y = seen.min.y - wanted.min.y;
    if (wanted.Max().y > seen.Max().y) move.y = seen.Max().y - wanted.Max().y;
    if (wanted.Max().x > seen.Max().x) move.x = wanted.Max().x - seen.Max().x;
    if (wanted.min.x < seen.min.x) move.x = wanted.min.x - seen.min.x;
    Offset(offset + move);
    if (const auto list = ListAround(ThisObject())) list->Show(element);
}

bool ScrollView::TakesDrag(Vec2 direction) const {
    const Vec2 range = Range();
    return (std::abs(direction.x) > std::abs(direction.y) ? range.x : range.y) > 0;
}

void ScrollView::OnEnabled() {
    isDragged = false;
    velocity = {};
}

bool ScrollView::IsRolling() const { return !isDragged && std::max(std::abs(velocity.x), std::abs(velocity.y)) > aimSpeed; }

// The finger that began last leads. When it has gone, another one goes on from there.
void ScrollView::Raise(Kind kind, const Pointer& pointer) {
    auto canvas = Canvas::Of(ThisObject());
    const bool begins = kind == BeginDrag || (kind == Drag && !isDragged);
    if (canvas && (begins || (kind == Drag && isDragged && pointer.finger == finger))) {
        const Vec2 range = Range(), at = canvas->ToCanvas(pointer.position), way{-at.x, at.y};
        const Vec2 moved = Vec2{-pointer.moved.x, pointer.moved.y} / canvas->Scale();
        if (begins) {
            isDragged = true, finger = pointer.finger, velocity = {};
            dragStart = Vec2{Free(offset.x, range.x), Free(offset.y, range.y)} - (way - moved);
        }
        const Vec2 wanted = dragStart + way, before = offset;
        offset = {horizontal ? Held(wanted.x, range.x) : 0, vertical ? Held(wanted.y, range.y) : 0};
        if (const float seconds = std::min(std::exchange(unmoved, 0), rest); seconds > 0)
            velocity = Lerp(velocity, (offset - before) / seconds, begins ? 1 : 1 - std::exp(-seconds / evening));
    }
    if (kind == Enter) velocity = {}, unmoved = 0;  // also when the finger meets what is in it
    if (kind == EndDrag && pointer.finger == finger) isDragged = false;
    PointerEvents::Raise(kind, pointer);
}

void ScrollView::OnTick() {
    const Vec2 range = Range();
    unmoved += Clock::unscaledDelta;
    if (!isDragged) {
        Glide(offset.x, velocity.x, range.x, Clock::unscaledDelta);
        Glide(offset.y, velocity.y, range.y, Clock::unscaledDelta);
    } else if (unmoved > rest) {
        velocity = {};
    }
    if (float wheel = Input::Scroll(); wheel != 0 && (vertical || !ListAround(ThisObject())))  // a row in a list leaves the wheel to it
        if (auto hit = Interface::Topmost(Input::MousePosition()); hit && hit->IsBelow(ThisObject()))
            Offset(offset + (vertical ? Vec2{0, -wheel * notch} : Vec2{-wheel * notch, 0}));
    Place();
}
