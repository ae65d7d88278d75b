#include "engine/InputDevices.h"

#include <SDL.h>

#include "engine/Component.h"
#include "engine/DateTime.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/Hooks.h"
#include "engine/Input.h"
#include "engine/SecondStart.h"
#include "engine/Sound.h"
#include "engine/Store.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"
#include "engine/ui/Controls.h"

namespace {

SDL_GameController* controller = nullptr;  // the one that was used last
SDL_Sensor* accelerometer = nullptr;
bool isHidden = false;

// From a window's own units and its upper left corner.
Vec2 ToPixels(std::uint32_t window, float x, float y) {
    int width = 1, height = 1;
    if (SDL_Window* known = SDL_GetWindowFromID(window)) SDL_GetWindowSize(known, &width, &height);
    return {x / static_cast<float>(width) * static_cast<float>(Screen::Width()),
            (1 - y / static_cast<float>(height)) * static_cast<float>(Screen::Height())};
}

void ReadFinger(const SDL_TouchFingerEvent& event, Input::Phase phase) {
    Vec2 position{event.x * static_cast<float>(Screen::Width()), (1 - event.y) * static_cast<float>(Screen::Height())};
    Input::Finger(static_cast<int>(event.fingerId & 0x7fffffff), phase, position);
}

void ReadMouseButton(const SDL_MouseButtonEvent& event) {
    static constexpr int buttons[] = {-1, 0, 2, 1, 3, 4};  // by SDL's number
    if (event.which == SDL_TOUCH_MOUSEID || event.button < 1 || event.button > 5) return;
    Input::Mouse(buttons[event.button], event.state == SDL_PRESSED,
                 ToPixels(event.windowID, static_cast<float>(event.x), static_cast<float>(event.y)));
}

// Who copies a code from a letter takes a line's end along, which is no Return.
void Paste() {
    std::string text = Device::Clipboard();
    std::ranges::replace(text, '\n', ' ');
    Input::Text(text);
}

void ReadKey(const SDL_KeyboardEvent& event) {
    if (event.repeat && !InputField::HasFocus()) return;  // the Return that ended a text would press what comes next
    const bool down = event.state == SDL_PRESSED;
    const bool isFullScreen = event.keysym.sym == SDLK_F11 || (event.keysym.sym == SDLK_RETURN && event.keysym.mod & KMOD_ALT);
    if (down && isFullScreen) return event.repeat ? void() : Window::ToggleFullScreen();
    // Letters go by their place, so that W, A, S and D steer on a French or a Russian keyboard, too.
    const bool isCharacter = event.keysym.sym > SDLK_SPACE && event.keysym.sym < SDLK_DELETE;
    const bool isForeign = event.keysym.sym > SDLK_DELETE && !(event.keysym.sym & SDLK_SCANCODE_MASK);
    const bool isV = event.keysym.sym == SDLK_v || (isForeign && event.keysym.scancode == SDL_SCANCODE_V);
    if (down && isV && (event.keysym.mod & (KMOD_CTRL | KMOD_GUI))) Paste();
    const bool isCommand = event.keysym.mod & (KMOD_CTRL | KMOD_ALT | KMOD_GUI);  // Ctrl+A is no step, and Alt+Tab leaves the game
    if (down && isCommand && (isCharacter || isForeign || event.keysym.sym == SDLK_TAB)) return;
    const char* name = isCharacter || isForeign ? SDL_GetScancodeName(event.keysym.scancode) : SDL_GetKeyName(event.keysym.sym);
    Input::Key(event.keysym.sym == SDLK_AC_BACK ? "Escape" : name, down);
}

// Nobody sees it: time, picture and sound stand still.
void Pause(bool paused) {
    if (std::exchange(isHidden, paused) == paused) return;
    if (paused) Input::CancelAll();
    SoundDevice::Pause(paused);
    Hooks::ForAll([](Component& component, bool isPaused) { component.OnApplicationPause(isPaused); }, paused);
    if (paused) Store::TrySave();  // phones end what lies aside without a word
}

void Focus(bool hasFocus) {
    if (!hasFocus) Input::CancelAll();
    Hooks::ForAll([](Component& component, bool focus) { component.OnApplicationFocus(focus); }, hasFocus);
}

void ReadWindow(const SDL_WindowEvent& event) {
    if (event.event == SDL_WINDOWEVENT_CLOSE) return Window::Close();
    if (event.event == SDL_WINDOWEVENT_MINIMIZED) return Pause(true);
    if (event.event == SDL_WINDOWEVENT_RESTORED || event.event == SDL_WINDOWEVENT_MAXIMIZED) return Pause(false);
    if (event.event == SDL_WINDOWEVENT_DISPLAY_CHANGED) return Device::DetectDisplay();  // it may be a faster one
    if (event.event == SDL_WINDOWEVENT_FOCUS_LOST || event.event == SDL_WINDOWEVENT_FOCUS_GAINED)
        Focus(event.event == SDL_WINDOWEVENT_FOCUS_GAINED);
}

void Take(const SDL_Event& event) {
    switch (event.type) {
    case SDL_QUIT: return Engine::Quit();  // the system wants it
    case SDL_WINDOWEVENT: return ReadWindow(event.window);
    case SDL_APP_DIDENTERBACKGROUND: return Pause(true);
    case SDL_APP_WILLENTERFOREGROUND: return Pause(false);
    case SDL_APP_LOWMEMORY: return Hooks::ForAll([](Component& component, bool) { component.OnLowMemory(); }, true);
    case SDL_KEYDOWN:
    case SDL_KEYUP: return ReadKey(event.key);
    case SDL_TEXTINPUT: return Input::Text(event.text.text);
    case SDL_FINGERDOWN: return ReadFinger(event.tfinger, Input::Phase::Began);
    case SDL_FINGERMOTION: return ReadFinger(event.tfinger, Input::Phase::Moved);
    case SDL_FINGERUP: return ReadFinger(event.tfinger, Input::Phase::Ended);
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: return ReadMouseButton(event.button);
    case SDL_MOUSEMOTION:
        if (event.motion.which != SDL_TOUCH_MOUSEID)
            Input::Mouse(-1, false, ToPixels(event.motion.windowID, static_cast<float>(event.motion.x), static_cast<float>(event.motion.y)));
        return;
    case SDL_AUDIODEVICEREMOVED: return event.adevice.which && !event.adevice.iscapture ? SoundDevice::Lose() : void();  // 0: none of ours
    case SDL_MOUSEWHEEL: return Input::Wheel(event.wheel.preciseY);
    case SDL_CONTROLLERDEVICEADDED: controller = SDL_GameControllerOpen(event.cdevice.which); return;
    case SDL_CONTROLLERDEVICEREMOVED:
        if (controller && event.cdevice.which == SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(controller))) controller = nullptr;
        return;
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
        controller = SDL_GameControllerFromInstanceID(event.cbutton.which);
        return Input::Pad(SDL_GameControllerGetStringForButton(static_cast<SDL_GameControllerButton>(event.cbutton.button)),
                          event.cbutton.state == SDL_PRESSED);
    default: return;
    }
}

float Axis(SDL_GameControllerAxis axis) {
    constexpr float still = 0.15f;  // a stick never rests quite in the middle
    float value = controller ? static_cast<float>(SDL_GameControllerGetAxis(controller, axis)) / 32767 : 0;
    return std::abs(value) < still ? 0 : std::clamp(value, -1.0f, 1.0f);
}

}  // namespace

void InputDevices::Read() {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
    static const bool hasOpened = [] {
        SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER | SDL_INIT_SENSOR);
        InputDevices::ShowKeyboard(false);  // SDL begins with it: a Korean or Japanese input method would take W, A, S and D
        for (int i = 0; i < SDL_NumSensors() && !accelerometer; ++i)
            if (SDL_SensorGetDeviceType(i) == SDL_SENSOR_ACCEL) accelerometer = SDL_SensorOpen(i);
        return true;
    }();
    static_cast<void>(hasOpened);
    for (SDL_Event event; SDL_PollEvent(&event);) Take(event);
    SoundDevice::Recover();
}

bool InputDevices::SleepWhileHidden() {
    if (!isHidden) return false;
    for (; isHidden && !Engine::IsQuitting(); SecondStart::Answer()) {
        SDL_Delay(100);  // SDL's own waiting can look for events a thousand times a second
        for (SDL_Event event; SDL_PollEvent(&event);) Take(event);
        if (meanwhile) meanwhile();
    }
    return true;
}

// No event tells that the machine has slept, and the window can have the focus before and after: a fight would go on behind the
// lock screen.
void InputDevices::NoticeSleep() {
    constexpr double longestFrame = 5;  // s
    static DateTime last = DateTime::UtcNow();
    const DateTime now = DateTime::UtcNow();
    if (now - std::exchange(last, now) < longestFrame) return;
    Focus(false);
    Focus(true);
}

void InputDevices::ShowKeyboard(bool on) {
    if (SDL_WasInit(SDL_INIT_VIDEO)) on ? SDL_StartTextInput() : SDL_StopTextInput();
}

bool InputDevices::Rumble(double seconds) {
    constexpr Uint16 half = 0x8000;
    return controller && SDL_GameControllerRumble(controller, half, half, static_cast<Uint32>(seconds * 1000)) == 0;
}

Vec2 Input::PadStick() { return {Axis(SDL_CONTROLLER_AXIS_LEFTX), -Axis(SDL_CONTROLLER_AXIS_LEFTY)}; }
Vec2 Input::Acceleration() {
    float values[3] = {};
    if (accelerometer) SDL_SensorGetData(accelerometer, values, 3);
    return {values[0], values[1]};
}
