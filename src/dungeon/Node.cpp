#include "dungeon/Node.h"

#include "dungeon/Map.h"

Node::Node(Vec2 position, int index, int x, int y, Ref<Map> map, std::shared_ptr<Tile> tile)
    : position(position), index(index), x(x), y(y), tile(std::move(tile)), map(map) {}

NodeRef Node::GetNode(Direction way) const {
    switch (way) {
    case Direction::Up: return GetUpperNode();
    case Direction::Down: return GetUnderNode();
    case Direction::Left: return GetLeftNode();
    case Direction::Right: return GetRightNode();
    default: return nullptr;
    }
}

NodeRef Node::GetNode(int dx, int dy) const { return map->At(x + dx, y + dy); }
