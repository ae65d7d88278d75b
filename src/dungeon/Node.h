#pragma once

#include <memory>

#include "data/MapTypes.h"
#include "engine/Math.h"
#include "engine/Ref.h"

class Map;
class Node;
class Tile;

constexpr Vec2 WayOf(Direction direction) {
    constexpr Vec2 ways[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}, {-1, 1}, {1, 1}, {-1, -1}, {1, -1}, {0, 0}};
    return ways[static_cast<int>(direction)];
}
constexpr Direction Opposite(Direction way) {
    using enum Direction;
    constexpr Direction back[] = {Down, Up, Right, Left, DownRight, DownLeft, UpRight, UpLeft, Common};
    return back[static_cast<int>(way)];
}

// Rooms come and go while heroes, items and paths still name their cells.
using NodeRef = std::shared_ptr<Node>;

// One cell of a room. Its neighbours are those of its own room, shown or not.
class Node : public std::enable_shared_from_this<Node> {
public:
    Node() = default;
    Node(Vec2 position, int index, int x, int y, Ref<Map> map, std::shared_ptr<Tile> tile);

    NodeRef GetUpperNode(int n = 1) const { return n > 0 ? GetNode(0, n) : nullptr; }
    NodeRef GetUnderNode(int n = 1) const { return n > 0 ? GetNode(0, -n) : nullptr; }
    NodeRef GetLeftNode(int n = 1) const { return n > 0 ? GetNode(-n, 0) : nullptr; }
    NodeRef GetRightNode(int n = 1) const { return n > 0 ? GetNode(n, 0) : nullptr; }
    NodeRef GetNode(int dx, int dy) const;  // none outside the room
    NodeRef GetNode(Direction way) const;   // the next one; none for a way that is no straight one

    Vec2 position;  // in the world
    int index = 0;  // x * numOfY + y
    int x = 0, y = 0;
    std::shared_ptr<Tile> tile;
    Ref<Map> map;
};
