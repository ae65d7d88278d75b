#pragma once

#include "composition/Managers.h"

// The machine in the camp.
// STAND-IN: has no more than others call so far.
class Arcade : public Component {
public:
    bool isPowerOn = false;
};
