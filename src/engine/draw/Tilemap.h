#pragma once

#include "engine/draw/KeptQuads.h"
#include "engine/draw/SpriteRenderer.h"

// A grid of pictures. Cell (x, y) is the world's (x, y), one unit wide, when the map's object stands at the origin.
// A tile is known by its picture's name, which tells the game what it is: "Grass_2" grows, "Path_1" does not.
class Tilemap : public Renderer {
public:
    Sprite Tile(int x, int y) const;               // none for a hole
    void SetTile(int x, int y, const Sprite& tile);
    void Clear();
    Rectangle Cells() const;                       // that hold a tile

    FIELD(Color, colour, white);
    void Draw() override;
    Rectangle Bounds() const override;

    struct Cell { int x, y; Sprite tile; bool mirrored = false; };
    FIELD(std::vector<Cell>, cells, {});

private:
    std::vector<Cell>::iterator Place(int x, int y);  // where it is, or belongs
    KeptQuads drawn;
    std::size_t sorted = 0;                        // so many cells are in order: row by row from the top
};
void Read(Loading& loading, const Value& value, Tilemap::Cell& field);
