#include "dungeon/PaletteSwapManager.h"

#include "dungeon/GridManager.h"
#include "flow/ArcadeManager.h"

COMPONENT(PaletteSwapManager);

static std::string PaletteOf(const Sprite& tile) { return tile.Name().substr(0, tile.Name().find('_')); }
static Sprite Painted(const Sprite& tile, const std::string& palette) { return Sprite(palette + tile.Name().substr(tile.Name().find('_'))); }

void PaletteSwapManager::CheckPalette(Map& room) { Paint(room, "Dungeon", services.Grid->CurStageData().palette); }
void PaletteSwapManager::CheckPaletteLobby(Map& camp) {
    if (campPalettes.empty()) return;
    Paint(camp, "Camp", campPalettes[std::min(static_cast<std::size_t>(std::max(services.Arcade->TileSkinIndex(), 0)), campPalettes.size() - 1)]);
}

// A boss's hall keeps its own colours, so that red stays free there. Only its walls' rims tell the stage.
static bool IsRimOfHall(const Sprite& tile) {
    constexpr std::array rims{"_Edge", "_Cap", "_Join", "_Rim"};
    return PaletteOf(tile) == "Boss" && std::ranges::any_of(rims, [&](auto rim) { return tile.Name().find(rim) != std::string::npos; });
}

// What is drawn with other tiles keeps its own colours.
void PaletteSwapManager::Paint(Map& room, std::string_view drawn, const std::string& palette) {
    if (services.Arcade->PlaysWaves()) return PaintBeyond(room);  // the waves' rooms keep their own colours
    for (auto& layer : room.ThisObject().AllBelow<Tilemap>())
        for (auto& cell : layer->cells)
            if (cell.tile && (PaletteOf(cell.tile).starts_with(drawn) || IsRimOfHall(cell.tile))) cell.tile = Painted(cell.tile, palette);
    PaintBeyond(room);
}

void PaletteSwapManager::PaintBeyond(const Map& room) {
    const Sprite corner = room.tileMap ? room.tileMap->Tile(0, room.numOfY - 1) : nullptr;
    if (!beyond || !corner) return;
    beyond->Position({beyond->Position().x, static_cast<float>(room.numOfY)});
    for (auto& row : beyond->AllBelow<SpriteRenderer>()) {
        if (row->sprite.Name() == "Dusk_Right") row->ThisObject().Position({static_cast<float>(room.numOfX - 1), row->ThisObject().Position().y});
        if (PaletteOf(row->sprite) == "Dusk") continue;
        const bool isInTheDark = row->colour.r < 0.2f;  // the furthest, which stay so
        row->sprite = Painted(row->sprite, PaletteOf(corner));
        if (!isInTheDark) row->colour = room.tileMap->colour;
    }
}
