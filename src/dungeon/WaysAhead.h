#pragma once

#include <string>
#include <vector>

#include "engine/Object.h"

// The ways of this room that begin another place: the gates of the crossroads, the doors of the dwarf's passage, the camp's
// way into the abyss while it is shut. In order.
struct WayAhead {
    Ref<Object> exit;
    std::string picture, name;                // of the gate, or of the place; and the place's name
    std::string after;                        // the place behind that one
    std::string takes;                        // who must fall first, or the price; empty: nothing
    bool hasSign = false;                     // its guard is painted over it, so the others needn't be told beside it
};
std::vector<WayAhead> WaysAhead();
