#pragma once

#include "composition/Managers.h"
#include "engine/draw/Tilemap.h"

// Colours of rooms by stage.
// STAND-IN: has no more than others call so far.
class PaletteSwapManager : public Singleton<PaletteSwapManager> {
public:
    void CheckPalette(Ref<Tilemap>, Ref<Tilemap>) {}
    void CheckPaletteLobby(Ref<Tilemap>, Ref<Tilemap>) {}
};
