/*
 * Answers questions about keys, axes and touches by asking the engine's Input, which knows keys by
 * name instead of by code. The names come from a table built at first use, and the axes are read
 * through the same key queries before they are weighed against the gamepad stick.
 */
#include "framework/PelkorInput.h"

#include "engine/Input.h"

namespace {

// The names under which the devices know the keys, where they differ.
std::string DeviceKey(KeyCode keyCode) {
    // Several codes can share one device key: RightAlt and AltGr both ask for "Right Alt". Break
    // maps to "Pause", the name that the Pause code gets anyway by falling through.
    static const std::map<KeyCode, const char*> renamed = {
        {KeyCode::UpArrow, "Up"}, {KeyCode::DownArrow, "Down"}, {KeyCode::LeftArrow, "Left"}, {KeyCode::RightArrow, "Right"},
        {KeyCode::LeftShift, "Left Shift"}, {KeyCode::RightShift, "Right Shift"},
        {KeyCode::LeftControl, "Left Ctrl"}, {KeyCode::RightControl, "Right Ctrl"},
        {KeyCode::LeftAlt, "Left Alt"}, {KeyCode::RightAlt, "Right Alt"}, {KeyCode::AltGr, "Right Alt"},
        {KeyCode::LeftCommand, "Left GUI"}, {KeyCode::LeftApple, "Left GUI"}, {KeyCode::LeftWindows, "Left GUI"},
        {KeyCode::RightCommand, "Right GUI"}, {KeyCode::RightApple, "Right GUI"}, {KeyCode::RightWindows, "Right GUI"},
        {KeyCode::Menu, "Application"}, {KeyCode::Break, "Pause"}, {KeyCode::Print, "PrintScreen"}, {KeyCode::SysReq, "PrintScreen"}};
    if (auto found = renamed.find(keyCode); found != renamed.end()) return found->second;
    std::string name(Name(keyCode));
    // Cuts off the five letters of "Alpha", so Alpha7 becomes "7". Keypad7 loses six and becomes
    // "Keypad 7", while F5 stays as it is.
    if (name.starts_with("Alpha")) return name.substr(5);
    if (name.starts_with("Keypad")) return "Keypad " + name.substr(6);
    return name;
}

// By key code, made once.
const std::vector<std::string>& KeyMap() {
    // Key() indexes this list by the number of the code, without a bounds check. The codes must
    // therefore count up from 0 without gaps, in the order in which All gives them.
    static const std::vector<std::string> keys = [] {
        std::vector<std::string> keys;
        for (KeyCode keyCode : All<KeyCode>()) keys.push_back(DeviceKey(keyCode));
        return keys;
    }();
    return keys;
}
const std::string& Key(KeyCode keyCode) { return KeyMap()[static_cast<std::size_t>(Int(keyCode))]; }

float KeyAxis(KeyCode positive, KeyCode positiveArrow, KeyCode negative, KeyCode negativeArrow) {
    auto held = [](KeyCode one, KeyCode other) { return PelkorInput::IsKeyPressed(one) || PelkorInput::IsKeyPressed(other); };
    // Each side counts as 0 or 1: W and UpArrow together still give 1, and W with S gives 0.
    return static_cast<float>(held(positive, positiveArrow) - held(negative, negativeArrow));
}

}  // namespace

bool PelkorInput::TryGetTouch(int activeIndex, PelkorTouchSnapshot& snapshot) {
    // Cleared first, so that a failed call leaves no old touch with the caller.
    snapshot = {};
    if (activeIndex < 0 || activeIndex >= TouchCount()) return false;
    const Input::Touch& touch = Input::Touches()[static_cast<std::size_t>(activeIndex)];
    // A touch that just ended is still in the list, so one that is no longer held is reported as
    // released.
    snapshot = {touch.finger, touch.position, touch.IsHeld(), touch.phase == Input::Phase::Began, !touch.IsHeld()};
    return true;
}

bool PelkorInput::IsKeyPressedThisFrame(KeyCode keyCode) { return Input::WasPressed(Key(keyCode)); }
bool PelkorInput::IsKeyPressed(KeyCode keyCode) { return Input::IsHeld(Key(keyCode)); }
bool PelkorInput::IsKeyReleasedThisFrame(KeyCode keyCode) { return Input::WasReleased(Key(keyCode)); }

float PelkorInput::GetAxis(std::string_view axisName) {
    using enum KeyCode;
    // An unknown axis name leaves both at 0 and so gives 0.
    float keys = 0, stick = 0;
    if (axisName == "Horizontal") keys = KeyAxis(D, RightArrow, A, LeftArrow), stick = Input::PadStick().x;
    else if (axisName == "Vertical") keys = KeyAxis(W, UpArrow, S, DownArrow), stick = Input::PadStick().y;
    // The stronger one wins with its sign, and the keys win a tie. With the stick at -0.4, holding
    // D gives 1; holding A and D cancels to 0 and lets the -0.4 through.
    return std::abs(keys) >= std::abs(stick) ? keys : stick;
}
