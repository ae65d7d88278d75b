#pragma once

#include <string_view>
#include <vector>

#include "engine/Math.h"

// Keys by their SDL names: "Up", "Return", "W". Pressed and released hold for the whole frame. What is pressed and
// released within one frame counts as both, in two frames: everybody sees it held once, and a quick swipe keeps its start.
//
// Positions are the window's pixels, counted from the lower left, as everywhere in the game.
class Input {
public:
    enum class Phase { Began, Moved, Stationary, Ended, Cancelled };
    struct Touch {
        int finger = 0;
        Phase phase = Phase::Began;
        Vec2 position, start;
        double since = 0;  // real time of the press
        bool IsHeld() const { return phase != Phase::Ended && phase != Phase::Cancelled; }
    };

    static bool IsHeld(std::string_view key);
    static bool WasPressed(std::string_view key);
    static bool WasReleased(std::string_view key);
    static bool AnyKeyHeld();                    // Alt, Ctrl, Shift and the system's key don't count: Alt+Tab turns no page
    static bool AnyKeyPressed();
    static bool AnyHeld();                       // a key, finger, or button of mouse or gamepad
    static bool AnyPressed();

    static const std::vector<Touch>& Touches();  // one released in this frame is still listed
    static Vec2 PointerPosition();               // the finger put down last, or the mouse
    static Vec2 MousePosition();
    static bool IsMouseHeld(int button = 0);     // 0 left, 1 right, 2 middle, 3 and 4 at the side
    static bool WasMousePressed(int button = 0);
    static bool IsPointerHeld(int button = 0);   // 0 is the finger put down last, too
    static bool WasPointerPressed(int button = 0);
    static bool WasPointerReleased(int button = 0);
    static float Scroll();                       // of the wheel, notches; up is positive

    static bool WasPadReleased(std::string_view button);  // SDL names: "a", "dpup", "leftshoulder"
    static Vec2 PadStick();                      // the left one, -1 to 1, up is positive
    static Vec2 Acceleration();                  // m/s2

    // What a device, or the script driver, does. They arrive with the next Update.
    static void Key(std::string_view key, bool down);
    static void Finger(int finger, Phase phase, Vec2 position);
    static void Mouse(int button, bool down, Vec2 position);  // button -1: only moved
    static void Wheel(float notches);
    static void Text(std::string_view typed);
    static void Pad(std::string_view button, bool down);
    static void CancelAll();                     // focus was lost: fingers are cancelled, all else is let go
    static bool WasCancelled();                  // in this frame

    // While a text field has the keyboard, keys write and steer nothing, but for F1 to F24. '\b', '\n' and '\x1b' come among
    // the text for Backspace, Return and Escape.
    static void Typing(bool on);
    static std::string TakeTyped();              // text typed in this frame
    static void Update();                        // a step of the frame
};
