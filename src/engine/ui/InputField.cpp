#include <algorithm>

#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Input.h"
#include "engine/Utf.h"
#include "engine/ui/Controls.h"

COMPONENT(InputField);

namespace {

Ref<InputField> focused;
const AtStart reset(AtStart::ResetStatics, [] { focused = nullptr; });

}  // namespace

bool InputField::HasFocus() { return bool(focused); }
void InputField::TouchedElsewhere(const Ref<PointerEvents>& pressed) { if (focused && pressed != focused) focused->Focus(false); }

void InputField::OnCreated() { Show(); }
void InputField::OnDisabled() { Focus(false); }

void InputField::Focus(bool on) {
    if (on == (focused == Ref(this))) return;
    Ref<InputField> before = std::exchange(focused, on ? this : nullptr);
    if (before && on) before->Show();
    Input::Typing(on);
    Show();
}

void InputField::Set(std::string_view text) {
    std::u32string characters = ToCharacters(text);
    if (isNumber) std::erase_if(characters, [](char32_t c) { return c < U'0' || c > U'9'; });
    if (limit > 0 && characters.size() > static_cast<std::size_t>(limit)) characters.resize(static_cast<std::size_t>(limit));
    std::string cut = ToText(characters);
    const bool hasChanged = value != cut;
    value = std::move(cut);
    Show();
    if (hasChanged) Changed(value);
}

void InputField::Write(std::string_view typed) {
    std::u32string text = ToCharacters(value);
    bool isDone = false, isSubmitted = false;
    for (char32_t c : ToCharacters(typed)) {
        if (c == U'\b') { if (!text.empty()) text.pop_back(); }
        else if (c == U'\n') isDone = isSubmitted = true;
        else if (c == U'\x1b') isDone = true;
        else if (c >= U' ') text += c;
        if (isDone) break;
    }
    Set(ToText(text));
    if (isDone) Focus(false);
    if (isSubmitted) Submitted(value);
}

void InputField::OnTick() {
    if (focused != Ref(this)) return;
    if (std::string typed = Input::TakeTyped(); !typed.empty()) Write(typed);
    const bool caret = std::fmod(Clock::unscaledTime, 1.0) < 0.5;
    if (caret != showsCaret) Show();
}

void InputField::Show() {
    const bool hasFocus = focused == Ref(this);
    showsCaret = hasFocus && std::fmod(Clock::unscaledTime, 1.0) < 0.5;
    if (label) label->Set(showsCaret ? value + "|" : value);
    if (placeholder) placeholder->Enabled(value.empty() && !hasFocus);
}

void InputField::Raise(Kind kind, const Pointer& pointer) {
    if (kind == Click && IsInteractable()) Focus(true);
    PointerEvents::Raise(kind, pointer);
}
