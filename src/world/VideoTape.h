#pragma once

#include "composition/Managers.h"

// Lies in the way, and can be pushed.
// STAND-IN: has no more than others call so far.
class VideoTape : public Component {
public:
    void PushVideoTape() {}                    // one cell away from the hero
};
