#pragma once

#include <cstdint>

// The times of the running frame, in seconds. `time` and `delta` follow the time scale; a pause is a scale of 0.
class Clock {
public:
    static inline double time = 0;          // of the game, since its start
    static inline double unscaledTime = 0;  // the same without the time scale
    static inline float delta = 0;          // since the last frame, scaled, at most `longestDelta`
    static inline float unscaledDelta = 0;
    static inline float smoothDelta = 0;    // delta, evened out over some frames
    static inline float fixedDelta = 0.02f;
    static inline float timeScale = 1;
    static inline std::int64_t frame = 0;
    static constexpr float longestDelta = 0.1f;  // a slow frame must not swallow an animation
    static constexpr double instant = 1e-6;      // what ends within it ends now: 0.3f is a little more than 0.3

    static double RealTime();  // monotonic, advances within a frame too

    // Driven by hand, the real time stands still between calls of Pass, and the wall clock (DateTime.h) goes with it.
    static void DriveByHand(bool byHand = true);
    static bool IsDrivenByHand();
    static void Pass(double seconds);
};
