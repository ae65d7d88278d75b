#pragma once

#include "composition/Managers.h"
#include "engine/draw/WorldText.h"

// The machine in the camp.
// STAND-IN: has no more than others call so far.
class Arcade : public Component {
public:
    void Locked() {}                           // shows its lock text

    FIELD(Ref<WorldText>, lockText, nullptr);
    FIELD(Ref<WorldText>, lockTextShadow, nullptr);
    bool isPowerOn = false;
};
