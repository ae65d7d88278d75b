#include "engine/ui/Controls.h"

#include <fmt/format.h>

COMPONENT(Selectable);
COMPONENT(Button);
COMPONENT(Slider);
COMPONENT(Toggle);

static void Guarded(const Selectable& control, const TouchAction& action, const std::string& argument = "") {
    try {
        action.Call(control.ThisObject(), argument);
    } catch (...) {
        LogException("a touch of " + control.ThisObject().name);
    }
}

bool Selectable::IsInteractable() const {
    if (!interactable) return false;
    for (const Object* object = &ThisObject(); object; object = object->Parent())
        if (auto group = object->Find<CanvasGroup>(); group && group->Enabled()) {
            if (!group->interactable) return false;
            if (group->ignoreParents) break;
        }
    return true;
}

// ---- Button ----

void Button::OnClick(const Mortal* owner, std::function<void()> action) {
    Listen(Click, owner, [action = std::move(action)](const Pointer&) { action(); });
}
void Button::ReplaceClick(const Mortal* owner, std::function<void()> action) {
    ClearClick();
    OnClick(owner, std::move(action));
}
void Button::Clear(Kind kind) {
    if (kind == Click) click.clear();
    PointerEvents::Clear(kind);
}
void Button::Press() { Raise(Click, Pointer()); }

void Button::Raise(Kind kind, const Pointer& pointer) {
    if (kind == Click) {
        if (!IsInteractable()) return;
        if (PlaySound && sound) PlaySound(sound);
        Guarded(*this, TouchAction(click));  // a copy: the operation may clear it
    }
    PointerEvents::Raise(kind, pointer);
}

// ---- Slider ----

float Slider::Share() const { return maxValue > minValue ? std::clamp((value - minValue) / (maxValue - minValue), 0.0f, 1.0f) : 0; }

void Slider::SetSilently(float newValue) {
    if (wholeNumbers) newValue = std::round(newValue);
    value = std::clamp(newValue, minValue, std::max(minValue, maxValue));
}

void Slider::Value(float newValue) {
    const float before = value;
    SetSilently(newValue);
    if (value == before) return;
    ValueChanged(value);
    if (!change.empty()) change.Call(ThisObject(), fmt::format("{}", value));
}

void Slider::Range(float min, float max) {
    minValue = min, maxValue = max;
    SetSilently(value);
}

// A fill keeps its round ends: while there is any value, it is no narrower than its picture's borders.
static float LeastWidth(const Image& fill, float height) {
    if (!fill.sprite || !fill.sprite->HasBorders()) return 0;
    return (fill.sprite->left + fill.sprite->right) * std::min(1.0f, height / (fill.sprite->top + fill.sprite->bottom));
}

void Slider::Show() {
    const float share = Share();
    if (fillRect) {
        auto image = fillRect->Beside<Image>();
        auto way = fillRect->ThisObject().Parent() ? RectTransform::Of(*fillRect->ThisObject().Parent()) : nullptr;
        const Vec2 whole = way ? way->Rect().size : Vec2{};
        const float least = image && whole.x > 0 ? LeastWidth(*image, whole.y) / whole.x : 0;
        fillRect->anchorMin.x = 0;
        fillRect->anchorMax.x = share > 0 ? std::max(share, std::min(1.0f, least)) : 0;
        if (image) image->Enabled(share > 0);
    }
    if (handle) handle->anchorMin.x = handle->anchorMax.x = share;
}

bool Slider::TakesDrag(Vec2 direction) const { return !isBar && std::abs(direction.x) >= std::abs(direction.y); }

void Slider::Raise(Kind kind, const Pointer& pointer) {
    if ((kind == Down || kind == BeginDrag || kind == Drag) && !isBar && IsInteractable()) {
        Object& way = handle && handle->ThisObject().Parent() ? *handle->ThisObject().Parent() : ThisObject();
        auto rect = RectTransform::Of(way);
        auto canvas = Canvas::Of(ThisObject());
        if (rect && canvas) {
            const Rectangle whole = rect->Rect();
            const float at = way.ToLocal(canvas->ToCanvas(pointer.position)).x;
            Value(Lerp(minValue, maxValue, std::clamp((at - whole.min.x) / std::max(whole.size.x, 1e-3f), 0.0f, 1.0f)));
        }
    }
    PointerEvents::Raise(kind, pointer);
}

// ---- Toggle ----

void Toggle::OnCreated() { SetSilently(isOn); }

void Toggle::SetSilently(bool on) {
    isOn = on;
    if (mark) mark->SetActive(on);
    if (offMark) offMark->SetActive(!on);
}

void Toggle::IsOn(bool on) {
    if (isOn == on) return;
    SetSilently(on);
    ValueChanged(on);
    if (!change.empty()) change.Call(ThisObject(), on ? "true" : "false");
}

void Toggle::Raise(Kind kind, const Pointer& pointer) {
    if (kind == Click && IsInteractable()) {
        IsOn(!isOn);
        if (Button::PlaySound && sound) Button::PlaySound(sound);  // second: it may have brought the sound back
    }
    PointerEvents::Raise(kind, pointer);
}
