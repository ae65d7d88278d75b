#include "engine/Input.h"

#include <algorithm>
#include <string>

#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/InputDevices.h"

namespace {

// The keys, or the buttons of one device, that are held or changed in this frame.
class Switches {
public:
    struct Switch {
        std::string name;
        bool isHeld = false, wasPressed = false, wasReleased = false;
    };

    bool Is(std::string_view name, bool Switch::*state) const {
        auto found = std::ranges::find(all, name, &Switch::name);
        return found != all.end() && (*found).*state;
    }
    bool Any(bool Switch::*state, bool (*counts)(const std::string& name) = [](auto&) { return true; }) const {
        return std::ranges::any_of(all, [&](auto& one) { return one.*state && counts(one.name); });
    }

    void NextFrame() {
        std::erase_if(all, [](auto& one) { return !one.isHeld; });
        for (Switch& one : all) one.wasPressed = one.wasReleased = false;
    }
    // False when it has to wait: the switch has changed in this frame.
    bool Set(std::string_view name, bool down) {
        auto found = std::ranges::find(all, name, &Switch::name);
        if (found == all.end()) {
            if (down) all.push_back({std::string(name), true, true, false});
            return true;
        }
        if (found->wasPressed || found->wasReleased) return false;
        if (found->isHeld == down) return true;  // a key that repeats
        found->isHeld = down;
        (down ? found->wasPressed : found->wasReleased) = true;
        return true;
    }
    void LetGo() {
        for (Switch& one : all)
            if (one.isHeld) one.isHeld = false, one.wasReleased = true;
    }
    void Clear() { all.clear(); }

private:
    std::vector<Switch> all;
};
using Switch = Switches::Switch;

struct Change {
    enum Kind { Key, Pad, MouseButton, MouseMove, Wheel, Finger, Text, Cancel } kind;
    std::string name{};  // of a key or button; or a text
    bool down = false;
    int finger = 0;
    Input::Phase phase = Input::Phase::Began;
    Vec2 position{};
};

Switches keys, pad, mouse;
std::vector<Input::Touch> touches;
std::vector<Change> waiting;
Vec2 mousePosition;
std::string typed;
float wheel = 0;
int newestFinger = -1;  // was put down last, and leads from then on; -1: none
bool isTyping = false, wasCancelled = false;

const char* ButtonName(int button) {
    static constexpr const char* names[] = {"0", "1", "2", "3", "4"};
    return button >= 0 && button < 5 ? names[button] : "";
}

void Type(const std::string& key) {
    if (key == "Backspace") typed += '\b';
    else if (key == "Return" || key == "Keypad Enter") typed += '\n';
    else if (key == "Escape") typed += '\x1b';
}

// Alt, Ctrl, Shift and the system's key only change what another one does: SDL has one of each at the left and at the right.
bool HasOwnMeaning(const std::string& key) { return !key.starts_with("Left ") && !key.starts_with("Right "); }

bool Writes(const std::string& key) { return !(key.size() > 1 && key[0] == 'F' && std::isdigit(static_cast<unsigned char>(key[1]))); }  // F1 to F24 don't

bool Touch(const Change& change) {
    using enum Input::Phase;
    auto touch = std::ranges::find(touches, change.finger, &Input::Touch::finger);
    if (touch == touches.end()) {
        if (change.phase != Began) return true;
        if (!std::ranges::all_of(touches, &Input::Touch::IsHeld)) return false;  // where the other one was lifted counts first
        newestFinger = change.finger;
        touches.push_back({change.finger, Began, change.position, change.position, Clock::RealTime()});
        return true;
    }
    if (touch->phase == Began || !touch->IsHeld()) return false;
    if (change.phase == Began) return true;  // it is down already
    if (change.phase != Cancelled) touch->position = change.position;
    touch->phase = change.phase;
    return true;
}

void Cancel() {
    for (Switches* device : {&keys, &pad, &mouse}) device->LetGo();
    for (Input::Touch& touch : touches) touch.phase = Input::Phase::Cancelled;
    wasCancelled = true;
}

bool Apply(const Change& change) {
    switch (change.kind) {
    case Change::Key: return isTyping && Writes(change.name) ? (change.down ? Type(change.name) : void(), true) : keys.Set(change.name, change.down);
    case Change::Pad: return pad.Set(change.name, change.down);
    case Change::MouseMove:
        if (mouse.Any(&Switch::wasPressed) || mouse.Any(&Switch::wasReleased)) return false;  // where it happened counts first
        mousePosition = change.position;
        return true;
    case Change::MouseButton:
        if (!mouse.Set(change.name, change.down)) return false;
        mousePosition = change.position;
        return true;
    case Change::Wheel: wheel += change.position.y; return true;
    case Change::Finger: return Touch(change);
    case Change::Text: if (isTyping) typed += change.name; return true;
    case Change::Cancel: Cancel(); return true;
    }
    return true;
}

const Input::Touch* NewestTouch() {
    auto touch = std::ranges::find(touches, newestFinger, &Input::Touch::finger);
    return touch == touches.end() ? nullptr : &*touch;
}

const AtStart reset(AtStart::ResetStatics, [] {
    for (Switches* device : {&keys, &pad, &mouse}) device->Clear();
    touches.clear(), waiting.clear(), typed.clear();
    mousePosition = {}, wheel = 0, newestFinger = -1, isTyping = false;
});

}  // namespace

bool Input::IsHeld(std::string_view key) { return keys.Is(key, &Switch::isHeld); }
bool Input::WasPressed(std::string_view key) { return keys.Is(key, &Switch::wasPressed); }
bool Input::WasReleased(std::string_view key) { return keys.Is(key, &Switch::wasReleased); }
bool Input::AnyKeyHeld() { return keys.Any(&Switch::isHeld, HasOwnMeaning); }
bool Input::AnyKeyPressed() { return keys.Any(&Switch::wasPressed, HasOwnMeaning); }

bool Input::AnyHeld() {
    return AnyKeyHeld() || mouse.Any(&Switch::isHeld) || pad.Any(&Switch::isHeld) || std::ranges::any_of(touches, &Touch::IsHeld);
}
bool Input::AnyPressed() {
    return AnyKeyPressed() || mouse.Any(&Switch::wasPressed) || pad.Any(&Switch::wasPressed) ||
           std::ranges::any_of(touches, [](auto& touch) { return touch.phase == Phase::Began; });
}

const std::vector<Input::Touch>& Input::Touches() { return touches; }
Vec2 Input::PointerPosition() {
    const Touch* touch = NewestTouch();
    return touch ? touch->position : touches.empty() ? mousePosition : touches.front().position;
}
Vec2 Input::MousePosition() { return mousePosition; }
bool Input::IsMouseHeld(int button) { return mouse.Is(ButtonName(button), &Switch::isHeld); }

bool Input::WasMousePressed(int button) { return mouse.Is(ButtonName(button), &Switch::wasPressed); }

bool Input::IsPointerHeld(int button) {
    auto touch = button == 0 ? NewestTouch() : nullptr;
    return (touch && touch->IsHeld()) || IsMouseHeld(button);
}
bool Input::WasPointerPressed(int button) {
    auto touch = button == 0 ? NewestTouch() : nullptr;
    return (touch && touch->phase == Phase::Began) || WasMousePressed(button);
}
bool Input::WasPointerReleased(int button) {
    auto touch = button == 0 ? NewestTouch() : nullptr;
    return (touch && !touch->IsHeld()) || mouse.Is(ButtonName(button), &Switch::wasReleased);
}
float Input::Scroll() { return wheel; }

bool Input::WasPadReleased(std::string_view button) { return pad.Is(button, &Switch::wasReleased); }

void Input::Key(std::string_view key, bool down) { waiting.push_back({Change::Key, std::string(key), down}); }
void Input::Pad(std::string_view button, bool down) { waiting.push_back({Change::Pad, std::string(button), down}); }
void Input::Finger(int finger, Phase phase, Vec2 position) { waiting.push_back({Change::Finger, "", false, finger, phase, position}); }
void Input::Mouse(int button, bool down, Vec2 position) {
    waiting.push_back({button < 0 ? Change::MouseMove : Change::MouseButton, ButtonName(button), down, 0, Phase::Moved, position});
}
void Input::Wheel(float notches) { waiting.push_back({Change::Wheel, "", false, 0, Phase::Moved, {0, notches}}); }
void Input::Text(std::string_view text) { waiting.push_back({Change::Text, std::string(text)}); }
void Input::CancelAll() {
    waiting.clear();
    waiting.push_back({Change::Cancel});
}

bool Input::WasCancelled() { return wasCancelled; }

void Input::Typing(bool on) {
    if (isTyping == on) return;
    isTyping = on;
    typed.clear();
    keys.LetGo();
    InputDevices::ShowKeyboard(on);
}
std::string Input::TakeTyped() { return std::exchange(typed, {}); }

void Input::Update() {
    for (Switches* device : {&keys, &pad, &mouse}) device->NextFrame();
    std::erase_if(touches, [](auto& touch) { return !touch.IsHeld(); });
    for (struct Touch& touch : touches) touch.phase = Phase::Stationary;
    typed.clear(), wheel = 0, wasCancelled = false;

    InputDevices::Read();
    bool doesFingerWait = false;  // then all that fingers did after it waits, too
    std::erase_if(waiting, [&](const Change& change) {  // in their order; those that must wait stay in it
        const bool isFinger = change.kind == Change::Finger, isTaken = !(isFinger && doesFingerWait) && Apply(change);
        doesFingerWait |= isFinger && !isTaken;
        return isTaken;
    });
}
