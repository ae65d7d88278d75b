#pragma once

#include <string_view>
#include <vector>

#include "engine/Math.h"

// Keys by their SDL names: "Up", "Return", "W". Pressed and released hold for the whole frame. The window's pixels
// count from the lower left here, as the whole game does.
class Input {
public:
    enum class Phase { Began, Moved, Stationary, Ended, Cancelled };
    struct Touch {
        int finger = 0;
        Phase phase = Phase::Began;
        Vec2 position, start;
        double since = 0;  // real time of the press
    };

    static bool IsHeld(std::string_view key);
    static bool WasPressed(std::string_view key);
    static bool WasReleased(std::string_view key);
    static bool AnyKeyHeld();
    static bool AnyKeyPressed();

    static const std::vector<Touch>& Touches();  // one released in this frame is still listed
    static Vec2 PointerPosition();               // the mouse, or the first finger
    static bool IsPointerHeld(int button = 0);
    static bool WasPointerPressed(int button = 0);
    static bool WasPointerReleased(int button = 0);
    static float Scroll();

    static bool HasGamepad();
    static bool IsPadHeld(std::string_view button);      // SDL names: "a", "dpup", "leftshoulder"
    static bool WasPadPressed(std::string_view button);
    static bool WasPadReleased(std::string_view button);
    static Vec2 PadStick();
    static Vec2 Acceleration();

    // What a device, or the script driver, does. They arrive with the next Update.
    static void Key(std::string_view key, bool down);
    static void Finger(int finger, Phase phase, Vec2 position);
    static void Mouse(int button, bool down, Vec2 position);
    static void Text(std::string_view typed);
    static void Pad(std::string_view button, bool down);
    static void CancelAll();                     // focus was lost

    static std::string TakeTyped();              // text typed in this frame, for the input field that has the focus
    static void Update();                        // a step of the frame
};
