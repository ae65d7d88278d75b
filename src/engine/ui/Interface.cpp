#include <algorithm>

#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Input.h"
#include "engine/draw/Batch.h"
#include "engine/draw/Screen.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/ui/Controls.h"

namespace {

// ---- The elements of a canvas, with what they take from their parents ----

enum Part { IsKnown = 1, IsGraphic = 2, IsGroup = 4, IsEvents = 8, IsSelectable = 16, IsCut = 32, IsLayout = 64, IsCanvas = 128,
            IsRenderer = 256, IsText = 512, IsSlider = 1024 };

int NoteParts(const Component& component) {
    int& parts = component.Class().interfaceParts;
    auto note = [&]<class T>(std::type_identity<T>, int part) { if (dynamic_cast<const T*>(&component)) parts |= part; };
    parts = IsKnown;
    note(std::type_identity<Graphic>{}, IsGraphic);
    note(std::type_identity<CanvasGroup>{}, IsGroup);
    note(std::type_identity<PointerEvents>{}, IsEvents);
    note(std::type_identity<Selectable>{}, IsSelectable);
    note(std::type_identity<Mask>{}, IsCut);
    note(std::type_identity<ScrollView>{}, IsCut);
    note(std::type_identity<LayoutGroup>{}, IsLayout);
    note(std::type_identity<Canvas>{}, IsCanvas);
    note(std::type_identity<Renderer>{}, IsRenderer);
    note(std::type_identity<Text>{}, IsText);
    note(std::type_identity<Slider>{}, IsSlider);
    return parts;
}

int PartsOf(const Component& component) {
    const int parts = component.Class().interfaceParts;
    return parts ? parts : NoteParts(component);
}

int PartsOf(const Object& object) {
    int parts = 0;
    for (auto& component : object.Components())
        if (component->Enabled()) parts |= PartsOf(*component);
    return parts;
}

struct Element {
    Object* object = nullptr;
    int parts = 0;             // of all its components that are on
    RectTransform* rect = nullptr;
    Rectangle area;            // of the rect, in its own space
    Color tint;
    bool takesTouches = true;  // as far as its groups say
    bool isPressed = false;
    Rectangle cut;             // what can be seen there, in the canvas's space
    Affine press;              // of the buttons that shrink under a finger, in the canvas's space

    Affine ToCanvas() const { return isPressed ? press * object->ToWorld() : object->ToWorld(); }
};

Rectangle Common(const Rectangle& a, const Rectangle& b) {
    const Vec2 min{std::max(a.min.x, b.min.x), std::max(a.min.y, b.min.y)}, max{std::min(a.Max().x, b.Max().x), std::min(a.Max().y, b.Max().y)};
    return {min, {std::max(0.0f, max.x - min.x), std::max(0.0f, max.y - min.y)}};
}

void Shrink(Element& element, float scale) {
    const Vec2 centre = element.ToCanvas() * element.area.Centre();
    element.press = Affine{{scale, 0}, {0, scale}, centre * (1 - scale)} * element.press;
    element.isPressed = true;
}

// Places an object, and adds to the element what the object says for itself and for all below.
void Enter(Element& element, Object& object) {
    element.parts = PartsOf(object);
    if (element.parts & (IsText | IsLayout | IsSlider)) Interface::Settle(object);
    element.object = &object;
    const Rectangle outer = element.area, *above = element.rect ? &outer : nullptr;
    element.rect = RectTransform::Of(object);
    if (element.rect) element.rect->PlaceIn(above), element.area = element.rect->RectIn(above);
    if (element.parts & (IsGroup | IsSelectable)) {
        for (auto& component : object.Components()) {
            if (!component->Enabled()) continue;
            const int parts = PartsOf(*component);
            if (parts & IsGroup) {
                auto& group = static_cast<CanvasGroup&>(*component);
                if (group.ignoreParents) element.tint.a = 1, element.takesTouches = true;
                element.tint.a *= group.alpha;
                element.takesTouches &= group.blocksTouches;
            }
            if (parts & IsSelectable) {
                auto& control = static_cast<Selectable&>(*component);
                if (!control.interactable) element.tint = element.tint * control.disabledTint;
                if (control.press > 0 && element.rect) Shrink(element, Lerp(1, control.pressedScale, control.press));
            }
        }
    }
    if (const Vec2 scale = object.LocalScale(); scale.x * scale.y == 0) element.takesTouches = false;  // every point would lie in it
}

// What lies in a mask is cut at its rectangle; the mask's own picture is not.
void EnterMask(Element& element) {
    if (element.parts & IsCut && element.rect) element.cut = Common(element.cut, element.rect->WorldRect());
}

bool IsInOrder(const Object& object, int order) {
    for (auto& component : object.Components())
        if (PartsOf(*component) & IsCanvas && component->Enabled()) return static_cast<Canvas&>(*component).order == order;
    return true;
}

// Visits the shown elements in their order, a parent before its children.
template <class Visit>
void Walk(Object& object, Element element, int order, const Visit& visit) {
    Enter(element, object);
    visit(element);
    EnterMask(element);
    for (Object* child : object.Children())  // a canvas with another order is drawn for itself
        if (child->ActiveSelf() && IsInOrder(*child, order)) Walk(*child, element, order, visit);
}

Element Above(Object* object, const Element& start) {
    if (!object) return start;
    Element element = Above(object->Parent(), start);
    Enter(element, *object);
    EnterMask(element);
    return element;
}

template <class Visit>
void Walk(Canvas& canvas, const Visit& visit) {
    Object& object = canvas.ThisObject();
    for (Object* parent = object.Parent(); parent; parent = parent->Parent())
        if (parent->Find<Canvas>()) {
            if (IsInOrder(*parent, canvas.order)) return;  // a part of that one
            break;
        }
    Element start;
    start.cut = Canvas::Of(object)->Whole();
    Walk(object, Above(object.Parent(), start), canvas.order, visit);
}

// ---- Touches ----

bool IsHit(const Element& element, Vec2 point) {
    if (!element.takesTouches || !element.rect || !element.cut.Contains(point)) return false;
    bool takes = false;
    for (auto& component : element.object->Components()) {
        const int parts = component->Enabled() ? PartsOf(*component) : 0;
        takes |= parts & IsGraphic && static_cast<Graphic&>(*component).takesTouches;
        takes |= parts & IsEvents && !(parts & IsSlider && static_cast<Slider&>(*component).isBar);
    }
    return takes && element.rect->Rect().Contains(element.object->ToLocal(point));
}

// A finger on the glass, or the mouse while it is pressed.
struct Held {
    Pointer pointer;
    Ref<Object> hit;                          // by the press
    Ref<PointerEvents> pressed, dragged;
    struct Over { Ref<PointerEvents> events; bool isInside = false; };
    std::vector<Over> over;                   // all that the press has entered, the innermost first
};
std::vector<Held> fingers;
std::vector<Ref<Selectable>> moving;          // buttons on their way down or up

struct Tap {
    Ref<Object> hit;
    Vec2 position;
    double time = -Interface::stubborn;  // of its end, or of its beginning while the finger is down; at first, long ago
    bool isStep = false;                 // or meant one: it was spared
    bool isSpared = false;
    double meant = time;                 // of the last one that wasn't
};
Tap lastTap;
std::vector<Rectangle> pad;                   // the buttons by which he walks, where they were at his last step

struct { Ref<Object> window; double time = 0; } opened;  // the newest

constexpr float scrollStart = 3;              // units of the canvas, from which on a press moves what it can
constexpr float roll = 4.5f;                  // units that a thumb wanders while it taps
constexpr float reach = 12;                   // units, within which a thumb taps on in one place
constexpr double tapping = 0.4, walking = 0.7;  // s, until it has rested
constexpr float swipe = 8;                    // units, from which on a finger that plays leads the hero
constexpr float pressTime = 0.06f;            // s, until a button is down

const AtStart reset(AtStart::ResetStatics, [] { fingers.clear(), moving.clear(), lastTap = {}, pad.clear(), opened = {}; });

Ref<PointerEvents> EventsAbove(const Object* object) {
    for (; object; object = object->Parent())
        for (auto& component : object->Components())
            if (component->Enabled() && PartsOf(*component) & IsEvents) return static_cast<PointerEvents*>(component.get());
    return nullptr;
}

void Raise(const Ref<PointerEvents>& events, PointerEvents::Kind kind, const Held& held) {
    if (!events) return;
    Pointer pointer = held.pointer;
    pointer.pressed = held.hit ? &*held.hit : nullptr;
    try {
        events->Raise(kind, pointer);
    } catch (...) {
        LogException("a touch of " + events->ThisObject().name);
    }
}

void ShowPressed(const Ref<PointerEvents>& events, bool isPressed) {
    auto control = events.As<Selectable>();
    if (!control || control->isPressed == isPressed || (isPressed && !control->IsInteractable())) return;
    control->isPressed = isPressed;
    if (std::ranges::find(moving, control) == moving.end()) moving.push_back(control);
}

// What the finger has left is exited, also when it was hidden; when the finger comes back, it is entered again.
void Follow(Held& held, const Ref<Object>& hit) {
    for (auto& [events, wasInside] : held.over) {
        const bool isInside = hit && events && hit->IsBelow(events->ThisObject());
        if (std::exchange(wasInside, isInside) == isInside) continue;
        if (events == held.pressed) ShowPressed(events, isInside);
        Raise(events, isInside ? PointerEvents::Enter : PointerEvents::Exit, held);
    }
}

bool HasWandered(const Held& held, float units) {
    auto canvas = held.hit ? Canvas::Of(*held.hit) : nullptr;
    return canvas && Distance(held.pointer.position, held.pointer.start) >= units * canvas->Scale();
}

// A press that wanders goes to the nearest element around it that moves with the finger, and clicks nothing any more.
void Drag(Held& held) {
    if (held.dragged) return Raise(held.dragged, PointerEvents::Drag, held);
    const Pointer& pointer = held.pointer;
    if (!HasWandered(held, scrollStart)) return;
    auto taker = held.pressed;
    while (taker && !taker->TakesDrag(pointer.position - pointer.start)) taker = EventsAbove(taker->ThisObject().Parent());
    if (!taker) return;
    held.dragged = taker;
    held.pointer.isScrolling = true;
    if (taker != held.pressed) {
        ShowPressed(held.pressed, false);
        Raise(held.pressed, PointerEvents::Up, held);
        held.pressed = nullptr;
    }
    Raise(taker, PointerEvents::BeginDrag, held);
}

bool IsTapping() { return Clock::unscaledTime < lastTap.time + (lastTap.isStep ? walking : tapping); }

// Who walks on may turn: all of the pad's buttons are one place.
bool IsWhereHeTapped(Vec2 position, const Canvas& canvas) {
    if (Distance(position, lastTap.position) < reach * canvas.Scale()) return true;
    return lastTap.isStep && std::ranges::any_of(pad, [point = canvas.ToCanvas(position)](auto& button) { return button.Contains(point); });
}

// Who taps on in one place doesn't mean what has come there since. It is spared until his thumb has rested, or has gone on for
// so long that he means it.
bool IsUnseen(const Ref<Object>& hit, Vec2 position) {
    const double now = Clock::unscaledTime;
    const bool tapsOn = hit && IsTapping() && IsWhereHeTapped(position, *Canvas::Of(*hit));
    const bool isNew = lastTap.isSpared || Interface::Topmost(lastTap.position) != lastTap.hit;
    const bool isSpared = tapsOn && isNew && now < lastTap.meant + Interface::stubborn;
    lastTap = {hit, position, now, isSpared && lastTap.isStep, isSpared, isSpared ? lastTap.meant : now};
    return isSpared;
}

// A touch on a list that rolls stops it, and presses nothing that just passes by. One that spares what is there moves its list all the same.
Ref<PointerEvents> PressedBy(const Object& hit, bool isSpared) {
    Ref<PointerEvents> pressed = isSpared ? nullptr : EventsAbove(&hit);
    for (auto events = EventsAbove(&hit); events; events = EventsAbove(events->ThisObject().Parent()))
        if (auto list = events.As<ScrollView>(); list && (!pressed || list->IsRolling())) pressed = events;
    return pressed;
}

void Begin(int finger, Vec2 position) {
    Held held{{.finger = finger, .position = position, .start = position}, Interface::Topmost(position), {}, {}, {}};
    const bool isSpared = IsUnseen(held.hit, position);
    if (held.hit) held.pressed = PressedBy(*held.hit, isSpared);
    for (auto events = held.pressed; events; events = EventsAbove(events->ThisObject().Parent())) held.over.push_back({events});
    InputField::TouchedElsewhere(held.pressed);
    Follow(held, held.hit);
    Raise(held.pressed, PointerEvents::Down, held);
    fingers.push_back(std::move(held));
}

// Who swipes on while a window opens means the hero, not the wide answer below his finger.
bool IsSwipe(const Held& held, const Ref<Object>& hit) {
    const bool isNew = hit && opened.window && hit->IsBelow(*opened.window) && Clock::unscaledTime < opened.time + Interface::stubborn;
    return isNew && Distance(held.pointer.position, held.pointer.start) >= swipe * Canvas::Of(*hit)->Scale();
}

void End(Held& held, const Ref<Object>& hit, bool isCancelled) {
    held.pointer.isLifted = !isCancelled;
    if (held.pointer.isScrolling) lastTap = {};  // no tap: the next swipe there finds something else, and means it
    else lastTap.time = Clock::unscaledTime;
    const auto pressed = held.pressed;
    const bool isClick = !isCancelled && !held.pointer.isScrolling && hit && pressed && EventsAbove(&*hit) == pressed && !IsSwipe(held, hit);
    ShowPressed(pressed, false);
    Raise(pressed, PointerEvents::Up, held);
    if (isClick) Raise(pressed, PointerEvents::Click, held);
    Raise(held.dragged, PointerEvents::EndDrag, held);
    Follow(held, nullptr);
}

void Track(int finger, Input::Phase phase, Vec2 position) {
    auto found = std::ranges::find(fingers, finger, [](auto& held) { return held.pointer.finger; });
    if (phase == Input::Phase::Began) return Begin(finger, position);
    if (found == fingers.end()) return;
    Held& held = *found;
    held.pointer.moved = position - std::exchange(held.pointer.position, position);
    const bool isOver = phase == Input::Phase::Ended || phase == Input::Phase::Cancelled;
    const Ref<Object> hit = held.over.empty() ? nullptr : Interface::Topmost(held.hit && !HasWandered(held, roll) ? held.pointer.start : position);
    Follow(held, hit);
    if (held.pointer.moved != Vec2{}) Drag(held);
    if (!isOver) return;
    End(held, hit, phase == Input::Phase::Cancelled);
    fingers.erase(found);
}

void MoveButtons() {
    std::erase_if(moving, [](auto& control) {
        if (!control) return true;
        const float step = Clock::unscaledDelta / pressTime;
        control->press = std::clamp(control->press + (control->isPressed ? step : -step), 0.0f, 1.0f);
        return control->press == (control->isPressed ? 1 : 0);
    });
}

}  // namespace

void Interface::Update() {
    for (std::size_t i = 0; i < Input::Touches().size(); ++i) {
        const Input::Touch touch = Input::Touches()[i];
        Track(touch.finger, touch.phase, touch.position);
    }
    using enum Input::Phase;
    if (Input::WasMousePressed()) Track(-1, Began, Input::MousePosition());
    else Track(-1, Input::IsMouseHeld() ? Moved : Input::WasCancelled() ? Cancelled : Ended, Input::MousePosition());
    MoveButtons();
}

void Interface::Opened(Object& window) {
    opened = {&window, Clock::unscaledTime};
    if (IsTapping()) lastTap.time = lastTap.meant = opened.time;             // he sees it from now on
    if (lastTap.hit && lastTap.hit->IsBelow(window)) lastTap.hit = nullptr;  // what he tapped there was something else
}
void Interface::Stepped(const Object& buttons) {
    if (lastTap.time < Clock::unscaledTime) return;  // by a key
    lastTap.isStep = true;
    pad.clear();
    for (const Object* button : buttons.Children()) pad.push_back(RectTransform::Of(*button)->WorldRect());
}

void Interface::Settle(Object& object) {
    for (auto& component : object.Components()) {
        if (!component->Enabled()) continue;
        const int parts = PartsOf(*component);
        if (parts & IsText && static_cast<Text&>(*component).fits) static_cast<Text&>(*component).Fit();
        if (parts & IsLayout) static_cast<LayoutGroup&>(*component).Arrange();
        if (parts & IsSlider) static_cast<Slider&>(*component).Show();
    }
}

Ref<Object> Interface::Topmost(Vec2 screen) {
    Ref<Object> found;
    auto& canvases = Canvas::InOrder();
    for (auto canvas = canvases.rbegin(); canvas != canvases.rend() && !found; ++canvas) {
        const Vec2 point = Canvas::Of((*canvas)->ThisObject())->ToCanvas(screen);
        Walk(**canvas, [&](const Element& element) {
            if (IsHit(element, point)) found = element.object;
        });
    }
    return found;
}

std::vector<Interface::Pressable> Interface::Buttons() {
    struct Candidate { Ref<PointerEvents> events; Vec2 screen; };
    std::vector<Candidate> all;
    for (Canvas* canvas : Canvas::InOrder()) {
        const Canvas* whole = Canvas::Of(canvas->ThisObject());
        Walk(*canvas, [&](const Element& element) {
            auto events = element.object->Find<PointerEvents>();
            auto control = events.As<Selectable>();
            if (!element.rect || !events || (control ? !control->IsInteractable() : !events->Hears(PointerEvents::Click))) return;
            const Rectangle seen = Common(element.rect->WorldRect(), element.cut);
            if (seen.size.x > 0 && seen.size.y > 0) all.push_back({events, whole->ToScreen(seen.Centre())});
        });
    }
    std::vector<Pressable> buttons;
    for (auto& [events, screen] : all) {
        const auto hit = Topmost(screen);
        if (!hit || EventsAbove(&*hit) != events) continue;
        std::string name = events->ThisObject().name;
        if (name.ends_with('#')) name.replace(name.size() - 1, 1, std::to_string(events->ThisObject().SiblingIndex()));
        buttons.push_back({name, screen, events});
    }
    return buttons;
}

static bool Overlap(const Rectangle& a, const Rectangle& b) {
    return a.min.x < b.Max().x && b.min.x < a.Max().x && a.min.y < b.Max().y && b.min.y < a.Max().y;
}

// Windows that are wider than the design, to the left and right of it.
static void DrawBars(const Canvas& canvas) {
    const float width = static_cast<float>(Screen::Width()), height = static_cast<float>(Screen::Height());
    const float across = canvas.width * canvas.Scale(), bar = (width - across) / 2;
    if (bar < 0.5f) return;
    Batch::View({});
    Batch::Clip({{}, {width, height}});
    for (float x : {0.0f, width - bar}) Batch::Box({}, {{x, 0}, {bar, height}}, black);
}

namespace {

std::vector<KeptQuads> runs;  // some neighbours each, which are only worked out again when one of them has changed
const AtStart forgetRuns(AtStart::ResetStatics, [] { runs.clear(); });

class Painter {
public:
    explicit Painter(const Affine& view) : view(view) { waiting.clear(); }

    void Add(Graphic& graphic, const Affine& place, const Rectangle& rect, Color tint) {
        constexpr std::size_t longest = 16;
        if (waiting.size() == longest) Finish();
        sum << &graphic << place << rect << tint;
        graphic.Sum(sum, rect);
        waiting.push_back({&graphic, place, rect, tint});
    }

    void Finish() {
        if (waiting.empty()) return;
        if (count == runs.size()) runs.emplace_back();
        Batch::View(view);
        Batch::Once(runs[count++], sum, [&] {
            for (auto& each : waiting) each.graphic->Draw(each.place, each.rect, each.tint);
        });
        waiting.clear();
        sum = {};
    }
    static inline std::size_t count = 0;  // of this picture's runs

private:
    struct Waiting { Graphic* graphic; Affine place; Rectangle rect; Color tint; };
    static inline std::vector<Waiting> waiting;
    Affine view;
    Checksum sum;
};

}  // namespace

void Interface::Draw() {
    const Canvas* whole = nullptr;
    Painter::count = 0;
    for (Canvas* canvas : Canvas::InOrder()) {
        whole = Canvas::Of(canvas->ThisObject());
        const float scale = whole->Scale();
        const Affine view{{scale, 0}, {0, scale}, whole->ToScreen({0, 0})};
        Rectangle clip{{}, {-1, -1}};
        Painter painter(view);
        Walk(*canvas, [&](const Element& element) {
            if (!(element.parts & (IsGraphic | IsRenderer)) || element.tint.a <= 0) return;
            const Affine place = element.ToCanvas();
            for (auto& component : element.object->Components()) {
                const int parts = PartsOf(*component) & (IsGraphic | IsRenderer);
                if (!parts || !component->Enabled()) continue;
                if (parts & IsGraphic && !(element.rect && Overlap(BoxAround(element.area, place), element.cut))) continue;
                if (parts & IsRenderer || clip != element.cut) painter.Finish();
                if (clip != element.cut) clip = element.cut, Batch::Clip({whole->ToScreen(clip.min), clip.size * scale});
                if (parts & IsRenderer) {  // particles and the like, among the panels
                    Batch::View(element.isPressed ? view * element.press : view);
                    Batch::Opacity(element.tint.a);
                    static_cast<Renderer&>(*component).Draw();
                    Batch::Opacity(1);
                } else {
                    painter.Add(static_cast<Graphic&>(*component), place, element.area, element.tint);
                }
            }
        });
        painter.Finish();
    }
    if (whole) DrawBars(*whole);
}
