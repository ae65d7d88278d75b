#include "ui/LevelPicker.h"

#include <algorithm>

COMPONENT(LevelPicker);

void LevelPicker::Begin(int now, int least, int most) {
    level = now, lowest = least, highest = most;
    shown->Set(level);
}

void LevelPicker::Step(int by) {
    level = by > 0 ? std::min(level + by, highest) : std::max(level + by, lowest);
    shown->Set(level);
}
