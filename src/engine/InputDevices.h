#pragma once

#include <functional>

// What the system's devices tell, handed to Input. Where there is no window they tell nothing.
struct InputDevices {
    static void Read();
    static bool SleepWhileHidden();     // false when there was no need to
    static void NoticeSleep();          // called for each picture: after a long gap, the player was away
    static inline std::function<void()> meanwhile;  // what goes on then, a few times a second
    static void ShowKeyboard(bool on);  // on the glass, while a text is written
    static bool Rumble(double seconds); // the gamepad; false when there is none that can
};
