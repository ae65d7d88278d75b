#include "engine/draw/Tilemap.h"

#include <algorithm>

#include "engine/draw/Batch.h"

COMPONENT(Tilemap);

static std::pair<int, int> KeyOf(const Tilemap::Cell& cell) { return {-cell.y, cell.x}; }

std::vector<Tilemap::Cell>::iterator Tilemap::Place(int x, int y) {
    if (sorted != cells.size()) std::ranges::sort(cells, {}, KeyOf);
    sorted = cells.size();
    return std::ranges::lower_bound(cells, std::pair(-y, x), {}, KeyOf);
}

Sprite Tilemap::Tile(int x, int y) const {
    auto place = const_cast<Tilemap*>(this)->Place(x, y);
    return place != cells.end() && place->x == x && place->y == y ? place->tile : Sprite();
}

void Tilemap::SetTile(int x, int y, const Sprite& tile) {
    auto place = Place(x, y);
    const bool isThere = place != cells.end() && place->x == x && place->y == y;
    if (isThere && tile) place->tile = tile, place->mirrored = false;
    else if (isThere) cells.erase(place);
    else if (tile) cells.insert(place, {x, y, tile});
    sorted = cells.size();
}

void Tilemap::Clear() { cells.clear(); }

Rectangle Tilemap::Cells() const {
    if (cells.empty()) return {};
    auto [left, right] = std::ranges::minmax(cells, {}, &Cell::x);
    auto [low, high] = std::ranges::minmax(cells, {}, &Cell::y);
    return {{static_cast<float>(left.x), static_cast<float>(low.y)},
            {static_cast<float>(right.x - left.x + 1), static_cast<float>(high.y - low.y + 1)}};
}

// A cell's number is the place of its middle.
Rectangle Tilemap::Bounds() const {
    const Rectangle area = Cells();
    return {ThisObject().ToWorld() * (area.min - Vec2{0.5f, 0.5f}), ThisObject().ToWorld().Direction(area.size)};
}

void Tilemap::Draw() {
    const Affine& place = ThisObject().ToWorld();
    Checksum sum;
    sum << place << colour;
    for (const Cell& cell : cells) sum << cell.x << cell.y << cell.tile << cell.mirrored;
    Batch::Once(drawn, sum, [&] {
        Batch::Paint(colour, clear, nullptr, place);
        for (const Cell& cell : cells) {
            const Vec2 at{static_cast<float>(cell.x), static_cast<float>(cell.y)};
            const Affine toWorld = place * Affine{{cell.mirrored ? -1.0f : 1.0f, 0}, {0, 1}, at};
            for (const SpritePart& part : cell.tile->parts) Batch::Part(toWorld, part);
        }
    });
}

void Read(Loading& loading, const Value& value, Tilemap::Cell& field) {
    for (const Value& part : value.parts) {
        if (part.name == "x") Read(loading, part, field.x);
        else if (part.name == "y") Read(loading, part, field.y);
        else if (part.name == "tile") Read(loading, part, field.tile);
        else if (part.name == "mirrored") Read(loading, part, field.mirrored);
        else loading.Problem(part, "a cell has x, y, tile and mirrored, not " + part.name);
    }
}
