#pragma once

#include <algorithm>
#include <cmath>

// When frames begin and when the display gets their pictures. Each picture stays for as many of the display's own as the
// wanted rate leaves, so that they come evenly. All times are in seconds, on one clock.
class Pace {
public:
    // A picture is drawn: from when on the display may have it.
    double HandOver(double now) {
        work = std::max(now - begun, work * 0.95);  // a long frame is remembered for a while
        return due;
    }

    // A frame has ended: when the next one begins. `isShown`: the display took a picture just now, and most make that wait
    // until they have shown it. Some don't, and none does while the picture stands still.
    double Next(double now, bool isShown, int wantedRate, int refreshRate) {
        constexpr double rounding = 0.98;  // 59.94 Hz may be called 59
        const double wanted = 1.0 / std::max(wantedRate, 1), refresh = refreshRate > 0 ? 1.0 / refreshRate : wanted;
        const double pictures = std::max(std::floor(wanted / refresh + 0.05), 1.0);
        turn = std::max(turn + pictures * refresh * rounding, now - refresh / 4);
        begun = std::max(turn, now), due = 0;
        if (isShown && pictures > 1) {  // not the display's next picture, but one of those after it
            due = now + (pictures - 1) * refresh + 0.0005;
            begun = std::max(begun, due - work - 0.001);  // as late as its work allows, for what the player does until then
        }
        return begun;
    }

private:
    double turn = 0;  // of the running frame; it may have begun a little later
    double begun = 0, due = 0, work = 0;
};
