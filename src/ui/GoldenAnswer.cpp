#include "engine/Input.h"
#include "engine/ui/Controls.h"

// Return is a finger on the golden answer that can be seen; if there are two, on the larger one. It stands on a canvas that
// has windows.
class GoldenAnswer : public Component {
public:
    void OnTick() override;

private:
    Ref<Button> pressed;
};
COMPONENT(GoldenAnswer);

static bool CanBeTouched(const Button& button) {
    const Rectangle place = RectTransform::Of(button.ThisObject())->WorldRect();
    const auto hit = Interface::Topmost(Canvas::Of(button.ThisObject())->ToScreen(place.Centre()));
    return hit && hit->IsBelow(button.ThisObject());
}

static Ref<Button> Answer() {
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

void GoldenAnswer::OnTick() {
    auto any = [](bool (*question)(std::string_view)) { return question("Return") || question("Keypad Enter"); };
    if (any(&Input::WasPressed)) pressed = Answer();
    if (!any(&Input::WasReleased)) return;
    if (const auto answer = std::exchange(pressed, nullptr); answer && answer == Answer()) answer->Press();
}
