#pragma once

#include <algorithm>

// How a press that lasts charges a hero's skill, and what the player feels of each step.
enum class ChargeSign {
    None,
    Step,   // a short pulse
    Level,  // the same, and the charge shines
    Full    // a long pulse, and it shines
};

constexpr float holdTime = 0.17f;  // s, a shorter press is a swipe

constexpr float ChargeFill(float pressed, float full) {  // of the gauge
    return full > holdTime ? std::clamp((pressed - holdTime) / (full - holdTime), 0.0f, 1.0f) : 1;
}
