#include <limits>

#include "engine/Input.h"
#include "engine/ui/Controls.h"
#include "ui/LevelPicker.h"
#include "ui/UIManager.h"

// Keys for who has neither finger nor mouse. Return presses the golden answer that can be seen; if there are two, the larger
// one. While they lead no hero, arrows point at anything else that can be touched, and Return presses that; a slider moves, and a
// list scrolls. It stands on a canvas that has windows.
class GoldenAnswer : public Component {
public:
    void OnTick() override;
    void OnLateTick() override;

    FIELD(Ref<RectTransform>, pointer);  // a frame around what the arrows have found

private:
    void PointAt(const Ref<PointerEvents>& control);
    void PointOn(Vec2 way);
    Ref<PointerEvents> Answer() const;
    Ref<PointerEvents> pointed, pressed;
    bool isPointing = false;             // else it only knows where it goes on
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

static Ref<Button> Golden() {
    Ref<Button> answer;
    float largest = 0;  // units^2
    Interface::Topmost({});  // puts everything in its place, also what opened since the last picture
    for (auto& button : Objects::All<Button>()) {
        const auto image = button->Beside<Image>();
        if (!image || image->sprite.Name() != "UI_ButtonGold" || !button->IsActiveAndEnabled() || !button->IsInteractable()) continue;
        const Vec2 size = RectTransform::Of(button->ThisObject())->Rect().size;
        if (size.x * size.y > largest && CanBeTouched(*button)) largest = size.x * size.y, answer = button;
    }
    return answer;
}

static Vec2 Way() {
    auto any = [](auto arrow, auto letter) { return static_cast<float>(Input::WasPressed(arrow) || Input::WasPressed(letter)); };
    return {any("Right", "D") - any("Left", "A"), any("Up", "W") - any("Down", "S")};
}

Ref<PointerEvents> GoldenAnswer::Answer() const { return isPointing ? pointed : Ref<PointerEvents>(Golden()); }

void GoldenAnswer::PointAt(const Ref<PointerEvents>& control) {
    isPointing = control != nullptr;
    if (control) pointed = control;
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

// A long text has nothing to point at.
static void ReadOn(Vec2 way) {
    for (auto& text : Objects::All<ScrollView>())
        if (CanBeTouched(*text)) Scroll(*text, way * 3);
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
    const auto controls = Interface::Buttons();
    if (std::ranges::find(controls, pointed, &Interface::Pressable::control) == controls.end()) pointed = Golden();
    if (!pointed) return PointAt(controls.empty() ? nullptr : controls.front().control);
    if (isPointing && Slide(pointed, way.x)) return;
    Ref<PointerEvents> next = Next(pointed, way);
    if (const auto list = ListOf(pointed->ThisObject()))
        while (!(next && next->ThisObject().IsBelow(list->ThisObject())) && Scroll(*list, way)) next = Next(pointed, way);
    if (next) pointed = next;
    else ReadOn(way);
    if (const auto list = ListOf(pointed->ThisObject())) list->Show(pointed->ThisObject());
    PointAt(pointed);
}

void GoldenAnswer::OnTick() {
    const bool canPoint = !services.Ui || services.Ui->TakesArrows();
    if (!canPoint || Input::WasPointerPressed()) PointAt(nullptr);
    else if (const Vec2 way = Way(); way != Vec2{}) PointOn(way);
    auto any = [](bool (*question)(std::string_view)) { return question("Return") || question("Keypad Enter"); };
    if (any(&Input::WasPressed) && !(pressed = Answer()) && canPoint) PointOn({});  // what it is that he can choose
    if (!any(&Input::WasReleased)) return;
    const auto answer = std::exchange(pressed, nullptr);
    if (!answer || answer != Answer() || Input::WasCancelled()) return;
    const bool isPressedOften = answer.As<Toggle>() || answer->ThisObject().FindAbove<LevelPicker>();
    if (!isPressedOften) PointAt(nullptr);  // Return is for the golden answer again
    answer->Raise(PointerEvents::Click, Pointer());
}

void GoldenAnswer::OnLateTick() {
    if (isPointing && !(pointed && pointed->IsActiveAndEnabled() && CanBeTouched(*pointed))) PointAt(nullptr);
    pointer->ThisObject().SetActive(isPointing);
    if (!isPointing) return;
    const Rectangle place = RectTransform::Of(pointed->ThisObject())->WorldRect();
    pointer->SizeDelta(place.size + Vec2{2 * margin, 2 * margin});
    pointer->ThisObject().Position(place.Centre());
}
