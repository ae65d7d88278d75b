#include <limits>

#include "engine/Clock.h"
#include "engine/Input.h"
#include "engine/ui/Controls.h"
#include "ui/Panel.h"
#include "ui/UIManager.h"

// Keys for who has neither finger nor mouse. Return presses the golden answer that can be seen; if there are two, the larger
// one. While they lead no hero, arrows point at anything else that can be touched, and Return presses that. It stands on a canvas
// that has windows.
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

constexpr float margin = 1.5f;           // canvas units, of the frame around its control
constexpr float astray = 2;              // times as far counts what lies beside the way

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

static bool LeadsHero() { return services.Ui && !services.Ui->Holds(Act::Steps) && Clock::timeScale > 0; }

static Vec2 Way() {
    auto any = [](auto arrow, auto letter) { return static_cast<float>(Input::WasPressed(arrow) || Input::WasPressed(letter)); };
    return {any("Right", "D") - any("Left", "A"), any("Up", "W") - any("Down", "S")};
}

Ref<PointerEvents> GoldenAnswer::Answer() const { return isPointing ? pointed : Ref<PointerEvents>(Golden()); }

void GoldenAnswer::PointAt(const Ref<PointerEvents>& control) {
    isPointing = control != nullptr;
    if (control) pointed = control;
}

// To the next one on this way, from where he was or from the answer.
void GoldenAnswer::PointOn(Vec2 way) {
    const auto controls = Interface::Buttons();
    auto find = [&](const Ref<PointerEvents>& one) { return std::ranges::find(controls, one, &Interface::Pressable::control); };
    auto from = find(pointed);
    if (from == controls.end()) from = find(Golden());
    if (from == controls.end()) return PointAt(controls.empty() ? nullptr : controls.front().control);
    auto next = from;
    float least = std::numeric_limits<float>::max();
    for (auto one = controls.begin(); one != controls.end(); ++one) {
        const Vec2 to = one->screen - from->screen;
        const float ahead = to.x * way.x + to.y * way.y, beside = std::abs(to.x * way.y) + std::abs(to.y * way.x);
        if (ahead > 1 && ahead + astray * beside < least) least = ahead + astray * beside, next = one;
    }
    PointAt(next->control);
}

void GoldenAnswer::OnTick() {
    if (LeadsHero() || Input::WasPointerPressed()) PointAt(nullptr);
    else if (const Vec2 way = Way(); way != Vec2{}) PointOn(way);
    auto any = [](bool (*question)(std::string_view)) { return question("Return") || question("Keypad Enter"); };
    if (any(&Input::WasPressed) && !(pressed = Answer()) && !services.Ui) PointOn({});  // what it is that he can choose
    if (!any(&Input::WasReleased)) return;
    const auto answer = std::exchange(pressed, nullptr);
    if (!answer || answer != Answer()) return;
    PointAt(nullptr);  // Return is for the golden answer again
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
