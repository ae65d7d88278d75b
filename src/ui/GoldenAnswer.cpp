#include <limits>

#include "engine/Clock.h"
#include "engine/Input.h"
#include "engine/ui/Controls.h"
#include "ui/ControllerPad.h"
#include "ui/LevelPicker.h"
#include "ui/PriceTag.h"
#include "ui/UIManager.h"

// Keys for who has neither finger nor mouse. Return presses the golden answer that can be seen; if there are two, the larger
// one. While they lead no hero, arrows point at anything else that can be touched, and Return presses that; a slider moves, and a
// list scrolls. Tab goes through all of it one by one, also beside the hero. What closes gives back the place below it. It stands
// on a canvas that has windows.
class GoldenAnswer : public Component {
public:
    void OnTick() override;
    void OnLateTick() override;

    FIELD(Ref<RectTransform>, pointer);  // a frame around what the keys have found

private:
    struct Focus {
        Ref<PointerEvents> control;      // where the keys go on
        bool isShown = false;            // Return presses it
        bool wasPressed = false;         // and now it is for the golden answer again
    };
    void PointAt(const Ref<PointerEvents>& control) { focus = {control, control != nullptr}; }
    void PointOn(Vec2 way);
    void PointBeside(int step);
    void Hide() { focus.isShown = focus.wasPressed = false; }
    Ref<PointerEvents> Chosen() const;
    bool IsSpared(const Ref<PointerEvents>& chosen);
    Focus focus;
    std::vector<Focus> covered;          // by windows that opened over them, the newest last
    Ref<PointerEvents> pressed;          // Return is down on it
    struct Press { Ref<PointerEvents> chosen; double time = 0, isNewSince = 0; } last;  // of Return
};
COMPONENT(GoldenAnswer);

constexpr float margin = 1.5f, notch = 6;  // canvas units: of the frame around its control; by which a list is searched on
constexpr float beside = 2, askew = 0.1f;  // times as far counts what lies beside the way, or only has its middle there
constexpr float sliderStep = 0.1f;         // of its length

static bool CanBeTouched(const Component& control) {
    const Rectangle place = RectTransform::Of(control.ThisObject())->WorldRect();
    const auto hit = Interface::Topmost(Canvas::Of(control.ThisObject())->ToScreen(place.Centre()));
    return hit && hit->IsBelow(control.ThisObject());
}

static bool IsThere(const Ref<PointerEvents>& control) { return control && control->IsActiveAndEnabled() && CanBeTouched(*control); }

static bool CanPress(const Ref<PointerEvents>& control) {
    const auto selectable = control.As<Selectable>();
    return control && (!selectable || selectable->IsInteractable());
}

// The golden one; else what would be golden if he could pay for it, or is dark, and says why.
static Ref<Button> Answer() {
    Ref<Button> answer;
    std::pair<int, float> best;  // how much he can have it; units^2
    Interface::Topmost({});      // puts everything in its place, also what opened since the last picture
    for (auto& button : Objects::All<Button>()) {
        const auto image = button->Beside<Image>();
        const bool isGolden = image && image->sprite.Name() == "UI_ButtonGold";
        if (!button->IsActiveAndEnabled() || !(isGolden || button == AnswerOutOfReach())) continue;
        const Vec2 size = RectTransform::Of(button->ThisObject())->Rect().size;
        const std::pair fit{!button->IsInteractable() ? 0 : isGolden ? 2 : 1, size.x * size.y};
        if (fit > best && CanBeTouched(*button)) best = fit, answer = button;
    }
    return answer;
}

static Ref<PointerEvents> WayOut() {
    for (auto& [name, screen, control] : Interface::Buttons())
        if (name == "Leave" || name == "Cancel") return control;
    return nullptr;
}

static Vec2 Way() {
    auto any = [](auto arrow, auto letter) { return static_cast<float>(Input::WasPressed(arrow) || Input::WasPressed(letter)); };
    return {any("Right", "D") - any("Left", "A"), any("Up", "W") - any("Down", "S")};
}

Ref<PointerEvents> GoldenAnswer::Chosen() const {
    const Ref<PointerEvents> chosen = focus.isShown ? focus.control : Ref<PointerEvents>(Answer());
    return CanPress(chosen) ? chosen : nullptr;
}

static Rectangle PlaceOf(const Ref<PointerEvents>& control) { return RectTransform::Of(control->ThisObject())->WorldRect(); }

static bool Slide(const Ref<PointerEvents>& control, float way) {
    const auto slider = control.As<Slider>();
    if (!slider || way == 0) return false;
    const float before = slider->Value();
    slider->Value(before + way * sliderStep * (slider->maxValue - slider->minValue));
    return slider->Value() != before;
}

static bool Scroll(ScrollView& list, Vec2 way) {
    const Vec2 before = list.Offset();
    list.Offset(before + Vec2{way.x, -way.y} * notch);
    return list.Offset() != before;
}

static Ref<ScrollView> ListOf(const Object& element) {
    const auto list = element.FindAbove<ScrollView>();
    return list && list->Enabled() ? list : nullptr;
}

// A long text has nothing to point at, a row in a list has.
static void ReadOn(Vec2 way) {
    for (auto& text : Objects::All<ScrollView>())
        if (CanBeTouched(*text) && !ListOf(*text->ThisObject().Parent())) Scroll(*text, way * 3);
}

static float Along(Vec2 vector, Vec2 way) { return vector.x * way.x + vector.y * way.y; }

// The nearest one whose edge lies beyond the middle of the first; sideways only in the same row.
static Ref<PointerEvents> Next(const Ref<PointerEvents>& from, Vec2 way) {
    const Vec2 across{std::abs(way.y), std::abs(way.x)}, along{std::abs(way.x), std::abs(way.y)};
    const Rectangle start = PlaceOf(from);
    Ref<PointerEvents> next;
    float least = std::numeric_limits<float>::max();
    for (auto& [name, screen, control] : Interface::Buttons()) {
        const Rectangle place = PlaceOf(control);
        const Vec2 to = place.Centre() - start.Centre();
        const float ahead = Along(to, way), off = std::abs(Along(to, across));
        const float apart = std::max(0.0f, off - Along(place.size + start.size, across) / 2);
        const float distance = ahead + beside * apart + askew * off;
        if (ahead <= 0 || ahead < Along(place.size, along) / 2 || (way.x != 0 && apart > 0)) continue;
        if (distance < least) least = distance, next = control;
    }
    return next;
}

// To the next one on this way, from where he was or from the answer.
void GoldenAnswer::PointOn(Vec2 way) {
    Ref<PointerEvents> from = IsThere(focus.control) ? focus.control : Ref<PointerEvents>(Answer());
    if (!from) return PointBeside(1);
    if (focus.isShown && Slide(from, way.x)) return;
    Ref<PointerEvents> next = Next(from, way);
    if (const auto list = ListOf(from->ThisObject()))
        while (!(next && next->ThisObject().IsBelow(list->ThisObject())) && Scroll(*list, way)) next = Next(from, way);
    if (next) from = next;
    else ReadOn(way);
    if (const auto list = ListOf(from->ThisObject())) list->Show(from->ThisObject());
    PointAt(from);
}

// To the next one in their order. The pad is left out: the arrows do what it does.
void GoldenAnswer::PointBeside(int step) {
    auto controls = Interface::Buttons();
    std::erase_if(controls, [](const Interface::Pressable& each) { return bool(each.control->ThisObject().FindAbove<ControllerPad>()); });
    if (controls.empty()) return PointAt(nullptr);
    const int count = static_cast<int>(controls.size());
    const int now = static_cast<int>(std::ranges::find(controls, focus.control, &Interface::Pressable::control) - controls.begin());
    const int next = now < count ? now + step + count : step > 0 ? 0 : count - 1;
    PointAt(controls[static_cast<std::size_t>(next % count)].control);
}

// Else who hurries through a note buys once more what it told of.
bool GoldenAnswer::IsSpared(const Ref<PointerEvents>& chosen) {
    constexpr double haste = 0.3;  // s, between two presses
    const double now = Clock::unscaledTime;
    if (now > last.time + haste) last.isNewSince = 0;
    else if (chosen != last.chosen) last.isNewSince = now;
    last.chosen = chosen;
    return last.isNewSince > 0 && now < last.isNewSince + Interface::stubborn;
}

void GoldenAnswer::OnTick() {
    const bool isInWindow = !services.Ui || services.Ui->TakesArrows();  // else they lead the hero
    const Vec2 way = Way();
    if (Input::WasPointerPressed()) Hide(), covered.clear();
    else if (Input::WasPressed("Tab")) PointBeside(Input::IsHeld("Left Shift") || Input::IsHeld("Right Shift") ? -1 : 1), last = {};
    else if (way != Vec2{}) isInWindow ? PointOn(way) : Hide(), last = {};

    auto any = [](bool (*question)(std::string_view)) { return question("Return") || question("Keypad Enter"); };
    if (any(&Input::WasPressed) && !IsSpared(Chosen()) && !(pressed = Chosen()) && isInWindow && !focus.isShown) {
        if (const auto answer = Answer()) PointAt(answer);  // why he can't have it
        else if (const auto out = WayOut()) PointAt(out);   // or the next Return would buy what came first
        else PointOn({});                                   // what it is that he can choose
    }
    if (!any(&Input::WasReleased)) return;
    last.time = Clock::unscaledTime;
    const auto chosen = std::exchange(pressed, nullptr);
    if (!chosen || chosen != Chosen() || Input::WasCancelled()) return;
    const bool isPressedOften = chosen.As<Toggle>() || chosen.As<Slider>() || chosen->ThisObject().FindAbove<LevelPicker>();
    if (isInWindow && !isPressedOften) focus.wasPressed = std::exchange(focus.isShown, false);
    chosen->Raise(PointerEvents::Click, Pointer());
}

void GoldenAnswer::OnLateTick() {
    if ((focus.isShown || focus.wasPressed) && !IsThere(focus.control)) covered.push_back(std::exchange(focus, {}));
    std::erase_if(covered, [](auto& each) { return !each.control || !each.control->IsActiveAndEnabled(); });
    if (!focus.isShown && !covered.empty() && CanBeTouched(*covered.back().control)) {
        PointAt(covered.back().control);
        covered.pop_back();
    }
    pointer->ThisObject().SetActive(focus.isShown);
    if (!focus.isShown) return;
    const Rectangle place = PlaceOf(focus.control);
    pointer->SizeDelta(place.size + Vec2{2 * margin, 2 * margin});
    pointer->ThisObject().Position(place.Centre());
}
