#pragma once

#include "composition/Managers.h"

// Holds a pet, and the doors stay shut until it is opened.
// STAND-IN: comes with its own rules.
class PetBox : public Component {
public:
    void OpenBox() {}
};
