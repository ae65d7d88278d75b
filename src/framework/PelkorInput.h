#pragma once

#include "engine/Enum.h"
#include "engine/Input.h"

// clang-format off
ENUM(KeyCode,
    None, A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Alpha0, Alpha1, Alpha2, Alpha3, Alpha4, Alpha5, Alpha6, Alpha7, Alpha8, Alpha9,
    Keypad0, Keypad1, Keypad2, Keypad3, Keypad4, Keypad5, Keypad6, Keypad7, Keypad8, Keypad9,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    UpArrow, DownArrow, LeftArrow, RightArrow, Escape, Space, Return, Tab, Backspace, Insert, Delete, Home, End, PageUp, PageDown,
    LeftShift, RightShift, LeftControl, RightControl, LeftAlt, RightAlt, AltGr, LeftCommand, RightCommand,
    LeftApple, RightApple, LeftWindows, RightWindows, Menu, Pause, Break, Print, SysReq);
// clang-format on

struct PelkorTouchSnapshot {
    int TouchId = 0;
    Vec2 Position;  // window pixels
    bool IsPressed = false, WasPressedThisFrame = false, WasReleasedThisFrame = false;
};

// What the player does, whatever the device. A device that is missing does nothing.
class PelkorInput {
public:
    static bool AnyInputPressedThisFrame() { return Input::AnyPressed(); }  // key, mouse button, touch or gamepad button
    static bool AnyInputIsPressed() { return Input::AnyHeld(); }

    static int TouchCount() { return static_cast<int>(Input::Touches().size()); }  // one that just ended still counts
    static bool TryGetTouch(int activeIndex, PelkorTouchSnapshot& snapshot);

    static Vec2 PointerPosition() { return Input::PointerPosition(); }  // the newest touch, else the mouse
    static bool IsPrimaryPointerPressedThisFrame() { return Input::WasPointerPressed(); }
    static bool IsPrimaryPointerPressed() { return Input::IsPointerHeld(); }
    static bool IsPrimaryPointerReleasedThisFrame() { return Input::WasPointerReleased(); }

    static bool IsKeyPressedThisFrame(KeyCode keyCode);
    static bool IsKeyPressed(KeyCode keyCode);
    static bool IsKeyReleasedThisFrame(KeyCode keyCode);
    static float GetAxis(std::string_view axisName);  // "Horizontal" or "Vertical", -1 to 1: WASD, arrows or stick
    static Vec2 Acceleration() { return Input::Acceleration(); }
};
