#pragma once

#include <utility>

#include "engine/Clock.h"

// Stops the game for a while, which then has the pace from before. What stands already isn't its business.
class Standstill {
public:
    ~Standstill() { Set(false); }
    void Set(bool stands) {
        if (stands == before > 0) return;
        before = std::exchange(Clock::timeScale, before);
    }

private:
    float before = 0;
};
