#pragma once

// Rooms since the last golden ghoul. The more, the likelier the next.
// STAND-IN: the monster itself comes with its kind.
struct GoldenGhoul {
    static inline int floorCount = 0;
};
