#pragma once

#include "composition/Managers.h"

// Colours of rooms by stage.
// STAND-IN: has no more than others call so far.
class PaletteSwapManager : public Singleton<PaletteSwapManager> {
public:
};
