#pragma once

#include "composition/Managers.h"

// A treasure box.
// STAND-IN: has no more than others call so far.
class Box : public Component {
public:
    void BoxOpen() {}                          // once
};
