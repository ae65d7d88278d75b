#pragma once

#include "framework/Managers.h"

class Map;

// All rooms are drawn with one set of tiles, and each place shows them in its own colours: a palette of
// content/art/tiles.xml, with which the name of each tile begins.
class PaletteSwapManager : public Singleton<PaletteSwapManager> {
public:
    void CheckPalette(Map& room);             // by the stage
    void CheckPaletteLobby(Map& camp);        // as the player has chosen
    void PaintBeyond(const Map& room);        // each time he comes to it

    FIELD(std::vector<std::string>, campPalettes, {});  // by ArcadeTileSkin
    FIELD(Ref<Object>, beyond, nullptr);      // masonry above the room

private:
    void Paint(Map& room, std::string_view drawn, const std::string& palette);
};
