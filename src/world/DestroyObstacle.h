#pragma once

#include "engine/Component.h"

// A pot or a stone that breaks.
// STAND-IN: leaves nothing behind yet.
class DestroyObstacle : public Component {
public:
    void ItemDrop() { ThisObject().Destroy(); }
};
