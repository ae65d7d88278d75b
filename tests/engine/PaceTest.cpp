#include "engine/Pace.h"

#include <gtest/gtest.h>

namespace {

// Milliseconds, but for the rates. A display that waits returns when it shows the picture that it was handed.
struct Case {
    double display;     // pictures a second
    int called;         // what the system says of it; 0: nothing
    int wanted;
    double processor, device;
    bool waits, moves;  // the display makes the game wait; the picture changes
    int least, most;    // frames a second
};

class PaceTest : public testing::TestWithParam<Case> {};

TEST_P(PaceTest, BringsAsManyPicturesAsWantedAndEachForAsLong) {
    const Case& c = GetParam();
    const double refresh = 1 / c.display;
    constexpr double seconds = 10, late = 0.0001;  // of each sleep
    Pace pace;
    int frames = 0, uneven = 0;
    double shown = 0, stays = 0;
    const double start = 100;
    for (double now = start; now < start + seconds && frames < 100'000; ++frames) {
        now += c.processor / 1000;
        if (c.moves) {
            if (const double due = pace.HandOver(now); due > now) now = due + late;
            if (c.waits) {
                now = std::ceil((now + c.device / 1000) / refresh) * refresh;
                const double length = std::round((now - shown) / refresh);
                if (frames > 5 && length != stays) ++uneven;
                shown = now, stays = length;
            }
        }
        if (const double next = pace.Next(now, c.moves, c.wanted, c.called); next > now) now = next + late;
    }
    EXPECT_GE(frames, c.least * seconds);
    EXPECT_LE(frames, c.most * seconds);
    EXPECT_EQ(uneven, 0);
}

INSTANTIATE_TEST_SUITE_P(Displays, PaceTest, testing::Values(
    Case{60, 60, 60, 3, 3, true, true, 59, 61},
    Case{59.94, 59, 60, 3, 3, true, true, 59, 61},
    Case{60, 60, 30, 12, 12, true, true, 29, 31},     // both work at once, and each has its picture's time
    Case{60, 60, 30, 20, 8, true, true, 29, 31},
    Case{90, 90, 30, 6, 6, true, true, 29, 31},
    Case{120, 120, 60, 9, 4, true, true, 59, 61},
    Case{144, 144, 60, 3, 3, true, true, 71, 73},
    Case{60, 60, 60, 3, 3, false, true, 59, 62},      // no vertical sync
    Case{60, 60, 60, 1, 0, true, false, 59, 62},      // a still picture
    Case{144, 144, 30, 1, 0, true, false, 29, 37},
    Case{60, 0, 60, 1, 0, true, false, 59, 62}));

}  // namespace
